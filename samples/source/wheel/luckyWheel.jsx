// 幸运转盘：转一转，停在哪儿就选哪个。想到什么，还可以自己加上。

const COLOURS = ['#FFC36B', '#FF9B7A', '#F9DC7E', '#95D3BC', '#8FC1EA', '#CDB2EC', '#F7A8B8']

// Tells the editor what the widget offers. The keys tie it to the class below: options and angle
// arrive as props, spin is the member that the method calls, and onStop is the name that stop
// emits, with the option as its one value. The angle is readonly because the widget sets it itself
// while it turns.
exports.types = {
  type: 'LUCKY_WHEEL',
  icon: 'icon-toolbox-control',
  title: '幸运转盘',
  version: '1.0.0',
  isInvisibleWidget: false,
  isGlobalWidget: false,
  properties: [
    {
      key: 'options',
      label: '选项',
      valueType: 'multilineString',
      defaultValue: '石头\n剪刀\n布',
      tooltip: '每行一个选项',
    },
    { key: 'angle', label: '角度', valueType: 'number', defaultValue: 0, readonly: true },
  ],
  methods: [{ key: 'spin', label: '转动', params: [] }],
  events: [
    {
      key: 'onStop',
      label: '停下',
      params: [{ key: 'option', label: '选中的选项', valueType: 'string' }],
    },
  ],
}

// The choice is made before anything moves: spin draws an option, turn works out the angle that
// brings it to the top, the style's transition shows the turning, and stop reports the option when
// that has ended.
exports.widget = class LuckyWheel extends VisibleWidget {
  /**
   * An index into names, not a name. At 0 with an angle of 0 the first option is on top, so wheel
   * and index agree before the first spin.
   */
  chosen = 0

  constructor(props) {
    super(props)
    this.options = props.options
    this.angle = props.angle
  }

  /**
   * Worked out anew from the text each time. Blank lines don't count, so an empty line between two
   * options makes no empty slice; the names that stay keep their own spaces.
   */
  get names() {
    return this.options.split('\n').filter((name) => name.trim())
  }

  /**
   * An arrow function, so that this is still the widget when the svg calls it for a click.
   * Rounding down gives an index from 0 to one less than the number of names.
   */
  spin = () => {
    this.chosen = Math.floor(Math.random() * this.names.length)
    // 至少再转四圈。
    this.turn(4)
  }

  // 停下时选中的在最上面。
  turn(more) {
    // Counts in whole turns and then stops short by the share of the chosen slice. With six names,
    // index 2 and an angle of 0 that is (4 - 2/6) * 360 = 1320. From there the next spin to index
    // 0 gives (4 + 4) * 360 = 2880. Rounding up keeps a spin going forward, by more than three
    // turns.
    const turns = Math.ceil(this.angle / 360) + more
    this.setProps({ angle: (turns - this.chosen / this.names.length) * 360 })
  }

  /**
   * Runs when a transition of the wheel ends. That includes the one that add causes, so the same
   * option can be told again after the slices have changed.
   */
  stop = () => {
    this.emit('onStop', this.names[this.chosen])
  }

  /**
   * A new option goes to the end, so the indices of the others, and with them chosen, stay valid.
   * Without preventDefault the browser would submit the form and load a page. Blank input adds
   * nothing, but the field is emptied all the same.
   */
  add = (event) => {
    event.preventDefault()
    // The key is the name attribute of the input in render.
    const { wish } = event.target.elements
    if (wish.value.trim()) {
      this.setProps({ options: this.options + '\n' + wish.value })
      // 每一格都变窄了。
      this.turn(0)
    }
    event.target.reset()
  }

  render() {
    return (
      <div style={{ display: 'grid', gridTemplateColumns: '100%', gap: 12 }}>
        {this.drawWheel()}
        <form
          onSubmit={this.add}
          style={{ display: 'flex', gap: 12, padding: 12, borderRadius: 16, background: '#FFFFFF' }}
        >
          <input
            name="wish"
            placeholder="还想吃……"
            autoComplete="off"
            style={{
              flex: 1,
              minWidth: 0,
              padding: '0 14px',
              border: '1px solid #E4573D',
              borderRadius: 22,
              outline: 'none',
              fontSize: 16,
            }}
          />
          <button
            style={{
              width: 90,
              height: 44,
              border: 0,
              borderRadius: 22,
              background: '#E4573D',
              color: '#FFFFFF',
              fontSize: 17,
            }}
          >
            加上
          </button>
        </form>
      </div>
    )
  }

  drawWheel() {
    const { names, angle } = this
    // For six names a slice is 60 degrees and half of it 30, so x is 45 and y about -78. Each
    // slice is drawn around the upward direction and then rotated by its index times 60. That is
    // why turning the wheel back by the same amount brings it under the pointer, as turn expects.
    const slice = 360 / names.length
    const half = (slice / 2) * (Math.PI / 180)
    const [x, y] = [90 * Math.sin(half), -90 * Math.cos(half)]
    return (
      <svg viewBox="-100 -100 200 200" width="100%" onClick={this.spin}>
        <circle r="98" fill="#FFFFFF" />
        <g
          style={{
            transform: `rotate(${angle}deg)`,
            transition: 'transform 3.5s cubic-bezier(0.15, 0.7, 0.15, 1)',
          }}
          onTransitionEnd={this.stop}
        >
          {names.map((name, index) => (
            <g key={index} transform={`rotate(${index * slice})`}>
              <path
                d={`M0 0 ${-x} ${y}A90 90 0 0 1 ${x} ${y}Z`}
                fill={COLOURS[index % COLOURS.length]}
                stroke="#FFFFFF"
                strokeWidth="2"
              />
              <text y="-60" fill="#5A3E2B" fontSize="13" fontWeight="bold" textAnchor="middle">
                {name}
              </text>
            </g>
          ))}
        </g>
        <path d="M-12 -98h24L0 -76Z" fill="#E4573D" stroke="#FFFFFF" strokeWidth="2" />
        <circle r="17" fill="#FFFFFF" />
        <circle r="11" fill="#E4573D" />
      </svg>
    )
  }
}
