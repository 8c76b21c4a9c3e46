// A round spot that needs no picture.
#pragma queue 3000
#pragma blend premultiplied
#pragma depth test
#pragma cull none

property vec4 _Color = 1;
property float _Softness = 0.15;  // the share of its radius over which it fades
property float _Glow = 0;         // at 1 it only adds light
passed vec2 fromMiddle;
passed vec4 color;

#ifdef VERTEX
void main() {
  fromMiddle = vertexUv0 * 2.0 - 1.0;
  color = vertexColor * tint * _Color;
  gl_Position = worldToClip * (pose * vertexPosition);
}
#else
void main() {
  float alpha = color.a * smoothstep(0.0, _Softness, 1.0 - length(fromMiddle));
  fragment = vec4(color.rgb, 1.0 - _Glow) * alpha;
}
#endif
