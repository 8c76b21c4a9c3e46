// Flat water, for <Water>. A vertex's alpha says how near the shore is: there it grows shallow and
// foams. It paints its layers itself, so of their textures it takes only the scale and the offset.
// Where water must be cheap it has no crests.
#pragma keywords LOD_WATER_LOW
property sampler2D _MainTex;  // moves the crests
property sampler2D _WaveTex;  // x: makes them swell and sink
property sampler2D _FoamTex;  // x: the surf
property float _FoamIntensity = 1;
property vec4 _Deep = #2b86b8;
property vec4 _Shallow = #62bcd9;
property vec4 _Foam = 1;

const float kCells = 16.0;  // of one crest each, along a texture's side

passed vec2 cellPoint;
passed vec2 shore;  // how near, and how far the surf has come

#ifdef VERTEX
void main() {
  vec4 world = pose * vertexPosition;
  // The crests lie across the view.
  vec2 across = vec2(world.x + world.z, world.z - world.x);
  cellPoint = (across * _MainTex_ST.xy + _MainTex_ST.zw) * kCells;
  float surf = sin(6.2832 * _FoamTex_ST.z + world.x * 0.29 + world.z * 0.17);
  shore = vec2(vertexColor.a, vertexColor.a * (1.0 + 0.05 * surf));
  gl_Position = worldToClip * world;
}
#else
void main() {
#ifdef LOD_WATER_LOW
  const float crest = 0.0;
#else
  vec2 cell = mod(floor(cellPoint), kCells);
  float luck = fract(fract(dot(cell, vec2(0.7548, 0.5698))) * (17.0 + cell.x));
  float swell = abs(fract(_WaveTex_ST.z + luck) - 0.5) * 2.0;
  vec2 off = abs(fract(cellPoint) - vec2(0.25 + 0.5 * luck, 0.15 + 0.7 * fract(luck * 7.0)));
  float crest = clamp((swell * 0.4 - 0.17 - off.x - off.y * 4.0) * 40.0, 0.0, 1.0);
#endif

  float shallow = 0.3 * shore.x + 0.3 * step(0.2, shore.y) + 0.4 * step(0.55, shore.y);
  float foam = step(0.84, shore.y) + 0.45 * step(abs(shore.y * 2.0 - shore.x - 0.69), 0.015);
  float white = min(crest * 0.3 + foam * _FoamIntensity, 1.0);
  fragment = vec4(mix(mix(_Deep.rgb, _Shallow.rgb, shallow), _Foam.rgb, white), 1.0);
}
#endif
