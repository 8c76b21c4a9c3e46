// Beams and sparks: light that is added to what is behind it. Its picture repeats.
#pragma queue 3000
#pragma blend add
#pragma depth test
#pragma cull none
#pragma repeat _MainTex

property sampler2D _MainTex;
property vec4 _Color = 1;
#include "shaders/textured"
