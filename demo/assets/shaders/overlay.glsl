// Flashes and health bars: a picture times a colour, seen through whatever stands before it.
#pragma queue 3000
#pragma blend alpha
#pragma depth off
#pragma cull none

property sampler2D _MainTex;
property vec4 _Color = 1;
#include "shaders/textured"
