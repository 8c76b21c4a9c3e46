// Like shaders/unlit, but through whatever stands before it.
#pragma queue 3100
#pragma blend alpha
#pragma depth off
#pragma cull none

property sampler2D _MainTex;
property vec4 _Color = 1;
#include "shaders/textured"
