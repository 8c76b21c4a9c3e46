// Light in the air of a hall: like glass, but it thins out towards the floor at y = 0.
#pragma queue 3000
#pragma blend alpha
#pragma depth test
#pragma cull none

property vec4 _Color = 1;
passed vec4 color;
passed float height;

#ifdef VERTEX
void main() {
  vec4 world = pose * vertexPosition;
  height = world.y;
  color = vertexColor * tint * _Color;
  gl_Position = worldToClip * world;
}
#else
void main() {
  fragment = vec4(color.rgb, color.a * smoothstep(0.0, 1.4, height));
}
#endif
