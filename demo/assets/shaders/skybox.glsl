// A mesh of radius 1 as far from the camera as it can see, for <SkyboxTracker>. It comes after all
// that is opaque, and so costs only where it shows.
#pragma queue 2500
#pragma depth test
#pragma cull none

property float _Scale = 100;
property mat4 _RotationMatrix;
uniform vec3 cameraPosition;
passed vec4 color;

#ifdef VERTEX
void main() {
  color = vertexColor * tint;
  gl_Position = worldToClip * vec4(cameraPosition + (_RotationMatrix * vertexPosition).xyz * _Scale, 1.0);
}
#else
void main() {
  fragment = color;
}
#endif
