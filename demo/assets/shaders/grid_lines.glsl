// Lines between the cells of a grid, as many of them as the texture's scale says. They are equally
// thick from any distance.
#pragma queue 2900
#pragma blend alpha
#pragma depth test

property sampler2D _MainTex;  // only its scale counts
property vec4 _Color = 1;
property float _Pixels = 1.6;
passed vec2 cell;
passed vec4 color;

#ifdef VERTEX
void main() {
  cell = vertexUv0 * _MainTex_ST.xy;
  color = tint * _Color;
  gl_Position = worldToClip * (pose * vertexPosition);
}
#else
void main() {
  vec2 pixelsOff = abs(fract(cell + 0.5) - 0.5) / fwidth(cell);
  fragment = vec4(color.rgb, color.a * max(1.0 - min(pixelsOff.x, pixelsOff.y) / _Pixels, 0.0));
}
#endif
