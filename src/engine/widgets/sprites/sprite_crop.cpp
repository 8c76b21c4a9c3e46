/*
 * Enlarges the widget's size in texels until the centre fits into it, and takes a crop of that
 * size if the picture is large enough. Otherwise the crop spans the picture in one direction and
 * is shortened in the other to keep the widget's shape.
 */
#include "engine/widgets/sprites/sprite_crop.h"

#include <algorithm>

namespace vorn {
namespace {

// One direction of the picture.
struct CropAxis {
  // Of a crop that holds the centre, which keeps its relative place.
  float StartAround(float length) const {
    // The room beside the centre is shared out as in the picture. With size 100, a centre from 0.1
    // with share 0.8 and length 90, it starts at 10 - 10 * 0.1 / 0.2 = 5. A centre that takes up
    // everything would divide by zero.
    return size * centerFrom -
           (centerShare < 1 ? (length - centerTexels) * centerFrom / (1 - centerShare) : 0);
  }
  // A crop too short for the centre is put on the middle of it, so both ends lose the same.
  float Start(float length) const {
    return centerTexels < length ? StartAround(length)
                                 : size * centerFrom + (centerTexels - length) / 2;
  }

  float size, centerFrom, centerShare, centerTexels;
};

}  // namespace

Rect CropToFill(Vector2 pictureSize, const Rect& center, Vector2 widgetTexels, float heightOffset) {
  const CropAxis x{pictureSize.x, center.x, center.width, center.width * pictureSize.x};
  const CropAxis y{pictureSize.y, 1 - center.Max().y, center.height,
                   center.height * pictureSize.y + heightOffset};
  const auto [width, height] = widgetTexels * std::max({x.centerTexels / widgetTexels.x,
                                                        y.centerTexels / widgetTexels.y, 1.0f});

  const float aspect = height / width;
  const bool tooTall = aspect > y.size / x.centerTexels, tooWide = aspect < y.centerTexels / x.size;
  if (!tooTall && !tooWide && width <= x.size && height <= y.size) {
    return {x.StartAround(width), y.StartAround(height), width, height};
  }
  if (!tooTall && (tooWide || x.size / width < y.size / height)) {
    const float cropped = height * x.size / width;
    return {0, y.Start(cropped), x.size, cropped};
  }
  const float cropped = width * y.size / height;
  return {x.Start(cropped), heightOffset, cropped, y.size + heightOffset};
}

}  // namespace vorn
