// A text. In a template `text` is a key, which the game's function translates:
//
//   <label text="shop-title" size="32"/>   <label text="/" literal="true"/>
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/widgets/text/text_layout.h"
#include "engine/widgets/widget.h"

namespace vorn {

class Label : public Widget {
 public:
  // What happens to a text that is too large for a set size, or for the room that the layout has.
  enum class Overflow {
    kShrink,      // the font gets smaller while it can be read; then as below
    kClamp,       // the rest is left out, and "…" says so
    kGrow,        // the label is always as large as its text, which isn't wrapped
    kGrowHeight,  // the label is always as high as its text
  };
  friend constexpr std::string_view NamesOf(Overflow) { return "shrink clamp grow growHeight"; }

  // Gives nothing for a key that it doesn't know; the label then shows the key.
  using Translator = std::function<std::optional<std::string>(std::string_view key)>;
  static void SetTranslator(Translator translator);  // for the scene; every label follows
  static void RefreshAll();                          // after a change of language

  // ---- Its text ----
  const std::string& Text() const;  // as shown, with its markup
  void SetText(std::string text);   // as it stands, whatever the language
  void SetKey(std::string key);
  std::string_view Key() const { return literal_ ? std::string_view() : text_; }
  bool LacksTranslation() const;
  // Off for what players write. That never shrinks either, so the names in a list are of one size,
  // and its lines break where they are full.
  void SetMarkup(bool obeyTags);
  bool ObeysTags() const { return markup_; }

  // ---- Its look ----
  Font* GetFont() const { return font_; }
  void SetFont(Font* font);
  int32_t FontSize() const { return size_; }  // [units], before any shrinking
  void SetFontSize(int32_t size);
  void SetOverflow(Overflow overflow);
  void SetMaxLines(int32_t lines);  // 0 for any number
  void SetAlign(Pivot align);       // where the text stands in the rectangle
  void SetOutline(Color color, float width);
  // One for each character of Fitted().Text(), for effects. Those beyond the list are opaque.
  void SetCharacterAlphas(const std::vector<float>& alphas);

  // ---- Where its text is, in its object's space. Offsets count the bytes of Text() ----
  const TextLayout& Fitted() const;
  Rect TextRect() const;
  size_t OffsetAt(Vector2 point) const;  // the nearest place for a caret
  Rect CaretAt(size_t offset) const;     // without width, as high as a line
  std::optional<std::string> LinkAt(Vector2 point) const;

  void Declare(Settings& settings) override;

 protected:
  float NaturalWidth() const override;
  float NaturalHeight(float width) const override;
  int32_t FixedWidth() const override;
  int32_t FixedHeight() const override;
  bool IsElastic() const override { return overflow_ != Overflow::kGrow; }
  void Fill(WidgetGeometry& geometry, const Rect& rect) override;
  bool IsStale() const override;

 private:
  void Refresh();
  void Prepare() const;
  const TextLayout& FittedTo(float width, float height) const;
  Rect LineRect(size_t line) const;
  float PenAt(size_t line, size_t character) const;
  size_t LineAt(float y) const;
  size_t CharacterFrom(size_t offset) const;

  std::string text_;
  bool literal_ = false;
  bool upperCase_ = false;  // a translated text, which then has no tags
  bool markup_ = true;
  Handle<Font> font_;
  int32_t size_ = TextFrame().fontSize;
  Overflow overflow_ = Overflow::kShrink;
  int32_t lines_ = 0;
  float lineSpacing_ = TextFrame().lineSpacing;
  Pivot align_ = Pivot::kLeft;
  Color outline_;
  float outlineWidth_ = 2;
  std::vector<float> alphas_;

  mutable bool prepared_ = false;
  mutable std::optional<std::string> translated_;
  mutable TextLayout layout_;
  mutable uint32_t facesGone_ = 0;
  uint32_t glyphGeneration_ = 0;
};

}  // namespace vorn
