// Angles [radians] with the same bits on every machine. The library's functions differ in their
// last place between versions and processors, so these are our own: fixed polynomials, worked in
// double and rounded to float once.
#pragma once

namespace vorn {

// NaN for an angle beyond ±2^30, where a float no longer tells one turn from the next.
float Sin(float angle);
float Cos(float angle);

// The direction of (x, y), from -π to π; 0 for (0, 0).
float Atan2(float y, float x);

// From 0 to π; NaN beyond ±1.
float Acos(float cosine);

}  // namespace vorn
