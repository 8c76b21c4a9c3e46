// Sprites, lines and glass: a picture times a colour, over what is behind it.
#pragma queue 3000
#pragma blend alpha
#pragma depth test
#pragma cull none

property sampler2D _MainTex;
property vec4 _Color = 1;
#include "shaders/textured"
