// A picture from an atlas, <sprite sprite="gold"/>. It is as large as the picture unless it is told
// otherwise; with only a width or only a height, one without a border keeps its shape.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/widgets/sprites/atlas.h"
#include "engine/widgets/sprites/sprite_quads.h"
#include "engine/widgets/widget.h"

namespace vorn {

class Sprite : public Widget {
 public:
  enum class Type {
    kSimple,  // all of it is stretched
    kSliced,  // its border, if it has one, keeps its size
    kTiled,   // it is repeated from the bottom left
  };
  friend constexpr std::string_view NamesOf(Type) { return "simple sliced tiled"; }

  // ---- What it shows. A name that the atlas lacks shows nothing, and fails a template ----
  Atlas* GetAtlas() const { return atlas_; }
  void SetAtlas(Atlas* atlas);
  const std::string& SpriteName() const { return name_; }
  void SetSprite(std::string name);
  const AtlasSprite* Data() const { return atlas_ ? atlas_->Find(name_) : nullptr; }
  bool LacksSprite() const { return !name_.empty() && !Data(); }
  void MakePixelPerfect();  // sets its size to the picture's

  // ---- How ----
  void SetType(Type type);
  bool IsGrey() const { return grey_; }
  void SetGrey(bool grey);
  int32_t HeightOffset() const { return heightOffset_; }

  // ---- A part of it ----
  // Cuts it off: from 0 for nothing to 1 for all.
  float FillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount);

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 protected:
  float NaturalWidth() const override;
  float NaturalHeight(float width) const override;
  bool IsElastic() const override { return !KeepsShape(); }
  void Fill(WidgetGeometry& geometry, const Rect& rect) override;
  bool IsStale() const override;

  virtual Rect DrawingRect(const Rect& rect) const;
  Rect Texels(const AtlasSprite& data) const;         // with the height offset
  SpriteQuads Quads(WidgetGeometry& geometry) const;  // with its texture and its colour

 private:
  bool KeepsShape() const;
  Vector2 NativeSize() const;
  Insets Border() const;  // [units]

  Handle<Atlas> atlas_;
  std::string name_;
  Type type_ = Type::kSliced;
  bool grey_ = false;
  bool flipX_ = false, flipY_ = false;
  int32_t heightOffset_ = 0;
  float fillAmount_ = 1;
  FillDirection fillDirection_ = FillDirection::kRight;
  Rect drawRegion_{0, 0, 1, 1};
};

}  // namespace vorn
