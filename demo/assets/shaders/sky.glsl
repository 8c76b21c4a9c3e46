// A sky without clouds, drawn over the whole of a camera's picture.
#pragma depth off

property vec4 _Zenith = #2b86b8;
property vec4 _Horizon = #cfe9f5;
uniform mat4 clipToWorld;
passed vec3 direction;

#ifdef VERTEX
void main() {
  gl_Position = pose * vertexPosition;
  vec4 near = clipToWorld * vec4(gl_Position.xy, -1.0, 1.0), further = clipToWorld * gl_Position;
  direction = further.xyz / further.w - near.xyz / near.w;
}
#else
void main() {
  fragment = mix(_Horizon, _Zenith, sqrt(max(normalize(direction).y, 0.0)));
}
#endif
