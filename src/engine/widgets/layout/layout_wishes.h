// What a widget tells the widget above it about where it wants to be. All are its settings.
#pragma once

#include <algorithm>
#include <optional>
#include <string_view>

#include "engine/widgets/pivot.h"

namespace vorn {

class Settings;

// The first nine are the pivots. At an edge it is as long as that edge.
enum class Place {
  kTopLeft,
  kTop,
  kTopRight,
  kLeft,
  kCenter,
  kRight,
  kBottomLeft,
  kBottom,
  kBottomRight,
  kTopEdge,
  kLeftEdge,
  kFill,
  kRightEdge,
  kBottomEdge,
  kFree  // at its object's position
};
constexpr std::string_view NamesOf(Place) {
  return "topLeft top topRight left center right bottomLeft bottom bottomRight "
         "topEdge leftEdge fill rightEdge bottomEdge free";
}

// Start is left or top.
enum class Align { kStart, kCenter, kEnd, kStretch };
constexpr std::string_view NamesOf(Align) {
  return "start center end stretch";
}

struct LayoutWishes {
  void Declare(Settings& settings);
  float LimitWidth(float width) const { return std::max(std::min(width, maxWidth), minWidth); }
  float LimitHeight(float height) const { return std::max(std::min(height, maxHeight), minHeight); }

  // In the rectangle of the nearest widget above it. With a place it takes no room in a row.
  std::optional<Place> place;
  Insets margin;  // round it; below 0 it juts out

  float grow = 0;                  // its share of the room that is left along a row or a column
  std::optional<Align> alignSelf;  // across that, instead of the box's `align`

  // For a size that isn't set.
  static constexpr float kUnlimited = 1 << 20;
  float minWidth = 0, maxWidth = kUnlimited, minHeight = 0, maxHeight = kUnlimited;
};

}  // namespace vorn
