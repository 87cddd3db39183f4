// 拍立得相纸：新照片慢慢显影，往旁边一拨就翻到另一张。

// 洗出来的照片最宽这么多像素，手机里能放下几百张。
const MAX_WIDTH = 720
// 拨过这么远才算翻页。
const TURN_DISTANCE = 60

// The keys are tied to the class below: the constructor reads the properties by key, develop is
// the method of that name, and the event keys are the strings given to emit. Renaming one means
// renaming it in both places.
exports.types = {
  type: 'POLAROID',
  icon: 'icon-camera',
  title: '拍立得',
  version: '1.0.0',
  isInvisibleWidget: false,
  isGlobalWidget: false,
  properties: [
    { key: 'photo', label: '照片', valueType: 'string', defaultValue: '' },
    { key: 'words', label: '一句话', valueType: 'string', defaultValue: '' },
    { key: 'day', label: '日期', valueType: 'string', defaultValue: '' },
  ],
  methods: [
    {
      key: 'develop',
      label: '冲洗',
      params: [{ key: 'photo', label: '照片', valueType: 'string' }],
    },
  ],
  events: [
    { key: 'onDeveloped', label: '洗好了', params: [] },
    { key: 'onSpoilt', label: '洗坏了', params: [] },
    { key: 'onTurnBack', label: '往前翻', params: [] },
    { key: 'onTurnForward', label: '往后翻', params: [] },
  ],
}

/**
 * Neither animation has a closing frame, so both end in the element's own style. The names are
 * repeated as text in render.
 */
const STYLE = `
@keyframes polaroid-drop { from { opacity: 0; transform: translateY(-14px) rotate(4deg) scale(1.06) } }
@keyframes polaroid-develop {
  from { filter: brightness(0.25) sepia(1) blur(3px) }
  50% { filter: brightness(0.7) sepia(0.8) blur(1px) }
}`

const paper = {
  position: 'absolute',
  top: 10,
  left: 16,
  right: 16,
  bottom: 10,
  background: '#FFFDF8',
  borderRadius: 4,
  boxShadow: '0 1px 2px #5B3F3A33, 0 8px 20px #5B3F3A26',
}

/**
 * The bottom inset of 82 leaves the strip for the writing, which reaches up to 74 (10 + 64), with
 * a gap of 8.
 */
const film = {
  position: 'absolute',
  top: 14,
  left: 14,
  right: 14,
  bottom: 82,
  overflow: 'hidden',
  background: '#EFE3D8',
  borderRadius: 2,
}

const writing = {
  position: 'absolute',
  left: 18,
  right: 18,
  bottom: 10,
  height: 64,
  display: 'flex',
  flexDirection: 'column',
  justifyContent: 'center',
  color: '#5B3F3A',
  fontSize: 17,
  lineHeight: 1.35,
}

exports.widget = class Polaroid extends VisibleWidget {
  canvas = React.createRef()
  /**
   * Address of the print that has yet to finish its animation. It equals an empty photo at the
   * start, but then no img is rendered to animate.
   */
  newPhoto = ''
  /**
   * Null means that nothing is held; 0 would not do, since it is a valid clientX at the left edge.
   */
  grabbedAt = null

  constructor(props) {
    super(props)
    this.photo = props.photo
    this.words = props.words
    this.day = props.day
  }

  /**
   * Waits until the picture can be drawn. If decoding fails, the old photo and its words stay as
   * they are and only onSpoilt goes out.
   */
  develop = async (photo) => {
    const image = new Image()
    image.src = photo
    try {
      await image.decode()
    } catch {
      this.emit('onSpoilt')
      return
    }
    const print = this.print(image)
    // Must be set before setProps, so that the render showing the print finds the two addresses
    // equal and starts developing. The words and the day are emptied with it, as they belonged to
    // the photo before.
    this.newPhoto = print
    this.setProps({ photo: print, words: '', day: '' })
    this.emit('onDeveloped')
  }

  print(image) {
    // Render keeps this hidden canvas mounted for the purpose, and each print reuses it; setting
    // its width also wipes the last one.
    const canvas = this.canvas.current
    // Shrinks but does not enlarge: 1440 by 1920 becomes 720 by 960, while a picture 300 wide
    // keeps its size.
    const scale = Math.min(1, MAX_WIDTH / image.naturalWidth)
    canvas.width = image.naturalWidth * scale
    canvas.height = image.naturalHeight * scale
    canvas.getContext('2d').drawImage(image, 0, 0, canvas.width, canvas.height)
    try {
      // Drawing a picture from another origin succeeds but taints the canvas, and it is this
      // reading back that throws.
      return canvas.toDataURL('image/jpeg', 0.8)
    } catch {
      // 手机相册里的文件不让复印，但它一直在那儿，记住地址就行。
      return image.src
    }
  }

  // 显过影的照片，翻回来时不再显一次。
  finish = () => {
    this.newPhoto = ''
  }

  grab = ({ currentTarget, pointerId, clientX }) => {
    // Capture keeps the move and up events coming to this sheet after the finger has left it.
    currentTarget.setPointerCapture(pointerId)
    this.grabbedAt = clientX
  }

  drag = ({ currentTarget, clientX }) => {
    // A mouse also sends moves while no button is pressed.
    if (this.grabbedAt === null) return
    const way = clientX - this.grabbedAt
    // Switches off the transition left by the last release, so the sheet follows the finger
    // without lag. Moving 48 pixels tilts it by 2 degrees.
    currentTarget.style.transition = 'none'
    currentTarget.style.transform = `translateX(${way}px) rotate(${way / 24}deg)`
  }

  /**
   * Also serves pointercancel, which arrives for instance when the browser takes the touch for
   * vertical scrolling; the way then counts as 0 and the sheet just slides back. On pointerup, 61
   * pixels to the right emits onTurnBack, 61 to the left onTurnForward, and exactly 60 neither.
   */
  release = ({ currentTarget, type, clientX }) => {
    if (this.grabbedAt === null) return
    const way = type === 'pointerup' ? clientX - this.grabbedAt : 0
    this.grabbedAt = null
    currentTarget.style.transition = 'transform 0.25s ease-out'
    currentTarget.style.transform = ''
    if (way > TURN_DISTANCE) this.emit('onTurnBack')
    if (way < -TURN_DISTANCE) this.emit('onTurnForward')
  }

  /**
   * Keying the top sheet by photo makes React build it anew when the address changes, which
   * replays the drop; a change of words alone does not.
   */
  render() {
    const { photo, words, day } = this
    const animation = photo === this.newPhoto ? 'polaroid-develop 2.5s ease-out' : ''
    return (
      <div style={{ position: 'relative', height: '100%' }}>
        <style>{STYLE}</style>
        <canvas ref={this.canvas} hidden />
        <div style={{ ...paper, transform: 'rotate(-3deg)' }} />
        <div style={{ ...paper, transform: 'rotate(2deg)' }} />
        <div key={photo} style={{ height: '100%', animation: 'polaroid-drop 0.3s ease-out' }}>
          <div
            style={{ ...paper, touchAction: 'pan-y' }}
            onPointerDown={this.grab}
            onPointerMove={this.drag}
            onPointerUp={this.release}
            onPointerCancel={this.release}
          >
            <div style={film}>
              {photo && (
                <img
                  src={photo}
                  alt="照片找不到了"
                  draggable={false}
                  onAnimationEnd={this.finish}
                  style={{ width: '100%', height: '100%', objectFit: 'cover', animation }}
                />
              )}
            </div>
            <div style={writing}>
              <span style={{ maxHeight: 46, overflow: 'hidden' }}>{words}</span>
              <small style={{ color: '#B08D84', fontSize: 13, textAlign: 'right' }}>{day}</small>
            </div>
          </div>
        </div>
      </div>
    )
  }
}
