// A sprite for a frame of any shape, such as a portrait's: it is cropped so that what matters stays
// in view, or fitted in whole. It can bake a mask into what it shows.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/widgets/sprites/sprite.h"

namespace vorn {

enum class ScalingMode { kDisabled, kScaleToFillAuto, kScaleToFit };
constexpr std::string_view NamesOf(ScalingMode) {
  return "disabled fill fit";
}

class UIScalingSprite : public Sprite {
 public:
  ScalingMode Mode() const { return mode_; }
  void SetMode(ScalingMode mode);
  // What must stay in view, in fractions from the picture's bottom left.
  const Rect& Center() const { return center_; }
  void SetCenter(const Rect& center);
  // With its centre and its mode. The atlas and its texture stay their owner's.
  void CopySpriteFrom(const UIScalingSprite& source);

  // With a mask, a baker and a picture, it shows them baked until it gets another picture or mode.
  void ApplyMask();
  void UnbakeMask();
  bool IsMaskBaked() const;

  void Declare(Settings& settings) override;

 protected:
  bool IsElastic() const override { return mode_ != ScalingMode::kDisabled || Sprite::IsElastic(); }
  void Fill(WidgetGeometry& geometry, const Rect& rect) override;
  bool IsStale() const override { return !IsMaskBaked() && Sprite::IsStale(); }
  Rect DrawingRect(const Rect& rect) const override;

 private:
  struct Baked {
    std::unique_ptr<Texture> texture;
    Handle<Atlas> atlas;
    std::string name;
    ScalingMode mode;
  };

  void TellCorners(WidgetGeometry& geometry) const;
  Rect ShownUv(const AtlasSprite& data, const Rect& rect) const;

  ScalingMode mode_ = ScalingMode::kScaleToFillAuto;
  Rect center_{0.1f, 0, 0.8f, 0.8f};
  Vector2 cutCorners_;                  // [units] off the top left one and the bottom right one
  bool coloursAreRelativeUVs_ = false;  // red and green tell a shader which corner it is
  Handle<Texture> mask_;
  std::string maskAsset_;  // is loaded when there is no mask
  Handle<Material> maskBaker_;
  float maskOffset_ = 0;  // added to the picture's v
  std::optional<Baked> baked_;
};

}  // namespace vorn
