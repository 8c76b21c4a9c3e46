// Beams and trails: a band in the vertices' colour, white along its middle. Nothing hides it, so
// that a shot can be followed between the walls.
#pragma queue 3000
#pragma blend alpha
#pragma depth off
#pragma cull none

property float _Core = 0.45;  // the share of its width that is white
passed float fromMiddle;
passed vec4 color;

#ifdef VERTEX
void main() {
  fromMiddle = vertexUv0.y * 2.0 - 1.0;
  color = vertexColor * tint;
  gl_Position = worldToClip * (pose * vertexPosition);
}
#else
void main() {
  float away = abs(fromMiddle);
  float core = 1.0 - smoothstep(_Core - 0.3, _Core, away);
  fragment = vec4(mix(color.rgb, vec3(1.0), core), color.a * (1.0 - smoothstep(0.7, 1.0, away)));
}
#endif
