// A meadow from above, with a bee and the flowers that it looks for.

const tuft = (x: number, y: number) => `M${x} ${y}q-2-9-8-12M${x} ${y}q0-9 1-15M${x} ${y}q2-8 9-10`
const clover = (x: number, y: number) =>
  `<circle cx="${x - 4}" cy="${y}" r="4"/><circle cx="${x + 4}" cy="${y}" r="4"/><circle cx="${x}" cy="${y - 6}" r="4"/>`

const meadow = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<radialGradient id="light" cx=".3" cy=".2" r="1"><stop stop-color="#C3DE8F"/><stop offset="1" stop-color="#93C17A"/></radialGradient>
<path d="M0 0h360v640H0z" fill="url(#light)"/>
<path d="M0 470c80-50 150 10 220-30s100-40 140-20v220H0z" fill="#86B56F" opacity=".5"/>
<path d="${[
  [52, 190],
  [300, 240],
  [190, 330],
  [84, 420],
  [312, 470],
  [170, 560],
  [40, 590],
  [270, 150],
]
  .map(([x, y]) => tuft(x!, y!))
  .join('')}" fill="none" stroke="#73A55F" stroke-width="3" stroke-linecap="round"/>
<g fill="#E9F3CC" opacity=".75">${[
  [120, 250],
  [330, 360],
  [60, 510],
  [230, 450],
  [304, 580],
  [150, 150],
]
  .map(([x, y]) => clover(x!, y!))
  .join('')}</g>
</svg>`

const bee = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<ellipse cx="52" cy="66" rx="26" ry="24" fill="#35502A" opacity=".18"/>
<g fill="#fff" opacity=".88" stroke="#D3E6EE" stroke-width="1.500">
<ellipse cx="24" cy="46" rx="22" ry="13" transform="rotate(24 24 46)"/>
<ellipse cx="76" cy="46" rx="22" ry="13" transform="rotate(-24 76 46)"/>
</g>
<clipPath id="body"><ellipse cx="50" cy="56" rx="20" ry="27"/></clipPath>
<g clip-path="url(#body)">
<path d="M20 20h60v70H20z" fill="#FFC53D"/>
<path d="M20 50h60v9H20zM20 67h60v9H20z" fill="#4A3426"/>
</g>
<path d="M43 20q-4-10-11-11M57 20q4-10 11-11" fill="none" stroke="#4A3426" stroke-width="3" stroke-linecap="round"/>
<circle cx="50" cy="30" r="16" fill="#4A3426"/>
<g fill="#fff"><circle cx="43" cy="27" r="4.500"/><circle cx="57" cy="27" r="4.500"/></g>
<g fill="#4A3426"><circle cx="43" cy="25.500" r="2.200"/><circle cx="57" cy="25.500" r="2.200"/></g>
<g fill="#F58B7C"><circle cx="38" cy="35" r="3"/><circle cx="62" cy="35" r="3"/></g>
</svg>`

const flower = (petals: string, shade: string, count: number) => {
  const turned = Array.from({ length: count }, (_, index) => (index * 360) / count)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<circle cx="52" cy="56" r="38" fill="#35502A" opacity=".14"/>
<g fill="${petals}" stroke="${shade}" stroke-width="2">${turned
    .map((angle) => `<ellipse cx="50" cy="25" rx="14" ry="20" transform="rotate(${angle} 50 50)"/>`)
    .join('')}</g>
<circle cx="50" cy="50" r="14" fill="#FFD65C" stroke="#EBB233" stroke-width="2"/>
<g fill="#DE9A2B"><circle cx="46" cy="47" r="2"/><circle cx="54" cy="48" r="2"/><circle cx="50" cy="55" r="2"/></g>
</svg>`
}

export const pictures = {
  '草地.svg': meadow,
  '蜜蜂.svg': bee,
  '花1.svg': flower('#FF9DB0', '#F07F97', 6),
  '花2.svg': flower('#FFFFFF', '#DDE3EA', 8),
  '花3.svg': flower('#B9A4F0', '#9C83DE', 7),
}
