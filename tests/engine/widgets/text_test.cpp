/*
 * Checks text from the single glyph up to the label: wrapping, shrinking and cutting, kerning and
 * fallback fonts, translation, carets and links, the shared glyph sheet and the typewriter. Most
 * tests set up one label and read its layout, its size or its vertices, where four vertices make
 * one drawn character. The glyph cache is a service shared by the labels, so tests that watch its
 * count or generation fix the screen size or fill it on purpose first.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <span>

#include "engine/support/widget_scene.h"
#include "engine/widgets/text/glyph_cache.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/text/typewriter.h"
#include "foundation/text/utf8.h"

namespace vorn {
namespace {

class TextTest : public testing::Test, public WidgetScene {
 protected:
  Label& LabelWith(const std::string& attributes, std::string text) {
    Label& label = *Show("<label " + attributes + "/>").Get<Label>();
    label.SetText(std::move(text));
    return label;
  }
  static Font& FontNamed(const std::string& name) {
    return Service<Assets>().Load<Font>("fonts/" + name);
  }
};

// Writes a layout as one string with a bar after each line. Spaces and line breaks at which a line
// ended stay in it, so "one\n|" is a line closed by a break. In a cut layout the last character
// stands for the ellipsis, whatever its code says.
std::string LinesOf(const TextLayout& layout) {
  std::string lines;
  for (const TextLayout::Line& line : layout.Lines()) {
    for (size_t i = line.begin; i < line.end; ++i) {
      const bool isEllipsis = layout.IsCut() && i + 1 == layout.Lines().back().end;
      AppendUtf8(lines, isEllipsis ? U'…' : layout.Text().characters[i].code);
    }
    lines += '|';
  }
  return lines;
}

TEST_F(TextTest, WrapsAndOverflowsAsItIsTold) {
  struct Case {
    std::string attributes, text, lines;
    int32_t fontSize;
    Vector2 size;
  };
  // A line is 22 high, even where the font has shrunk. Five zeros need 53 at size 18, so at a
  // width of 50 they shrink to 17 and stay whole, while nine zeros at 45 are broken at full size.
  // With one line allowed, the text shrinks to 16 and is cut only if that isn't enough; without
  // markup, or with clamp, it is cut at 18.
  const Case cases[] = {
      {"width='70'", "one two three", "one two |three|", 18, {70, 44}},
      {"width='70'", "one\n\ntwo\n", "one\n|\n|two\n||", 18, {70, 88}},
      {"width='195'",
       "one two three four five six",
       "one two three |four five six|",
       18,
       {195, 44}},
      {"width='195' markup='false'",
       "one two three four five six\none two three four five six seven\n1\n2",
       "one two three |four five six\n|one two three |four five six seven\n|1\n|2|",
       18,
       {195, 132}},
      {"width='55'", "well-known", "well-|known|", 18, {55, 44}},
      {"width='45'", "000000000", "0000|0000|0|", 18, {45, 66}},
      {"width='50'", "00000", "00000|", 17, {50, 22}},
      {"width='78' lines='1'", "00 00 00 0", "00 00 00 0|", 16, {78, 22}},
      {"width='70' lines='1'", "00 00 00 0", "00 00 0…|", 16, {70, 22}},
      {"width='70' height='22'", "00 00 00 0", "00 00 0…|", 16, {70, 22}},
      {"width='78' lines='1' markup='false'", "00 00 00 0", "00 00 0…|", 18, {78, 22}},
      {"width='50' height='22' size='12'", "00 00 00 0", "00 00 0…|", 12, {50, 22}},
      {"width='48' height='22' overflow='clamp'", "0 0000 0", "0 0…|", 18, {48, 22}},
      {"width='70' height='22' overflow='growHeight'",
       "one two three",
       "one two |three|",
       18,
       {70, 44}},
      {"width='9' height='9' overflow='grow'", "00000", "00000|", 18, {53, 22}},
  };
  for (const Case& c : cases) {
    const Label& label = LabelWith(c.attributes, c.text);
    EXPECT_EQ(LinesOf(label.Fitted()), c.lines) << c.attributes;
    EXPECT_EQ(label.Fitted().FontSize(), c.fontSize) << c.attributes;
    EXPECT_EQ(label.Size(), c.size) << c.attributes << ": " << label.Width();
  }
}

TEST_F(TextTest, KernsFallsBackAndFollowsARedirect) {
  for (const std::string name : {"body", "display"}) {
    const auto width = [&](std::string_view text) {
      return MeasureText(text, FontNamed(name), {}).x;
    };
    // The pair has to be narrower than its letters measured one by one, or kerning is not applied.
    EXPECT_LT(width("AV"), width("A") + width("V") - 0.3) << name;
  }
  constexpr char32_t kOnlyInLato = U'ə';
  // Glyph index 0 is the font's mark for a missing character, so this letter must come from a
  // fallback face below.
  EXPECT_EQ(FontNamed("Play-Bold").GlyphFor(U'ɐ').shape.index, 0u);
  EXPECT_EQ(FontNamed("display").GlyphFor(U'ɐ').face, FontNamed("body").GlyphFor(kOnlyInLato).face);

  const Label& label = LabelWith("", "Wide enough");
  const int32_t before = label.Width();
  FontNamed("body").SetRedirect(&FontNamed("display"));
  // The label was measured before the redirect and has to measure itself again, though nothing on
  // it was set.
  EXPECT_GT(label.Width(), before);
  FontNamed("display").SetRedirect(&FontNamed("body"));
  EXPECT_GT(label.Width(), 0) << "a circle ends in the fallbacks";
}

TEST_F(TextTest, TranslatesKeysButNotTextsAndFollowsTheLanguage) {
  Show("<row><label id='key' text='ok'/><label id='literal' text='ok' literal='true'/></row>");
  EXPECT_TRUE(Get<Label>("key").LacksTranslation());
  for (const std::string word : {"Fine", "Gut"}) {
    Label::SetTranslator([word](std::string_view) { return word; });
    EXPECT_EQ(Get<Label>("key").Text(), word);
    EXPECT_EQ(Get<Label>("literal").Text(), "ok");
  }
  // Either call also changes how the label treats its content: SetText stops the translation and
  // SetKey starts it, here with the last translator.
  Get<Label>("key").SetText("ok");
  Get<Label>("literal").SetKey("ok");
  EXPECT_EQ(Get<Label>("key").Text() + Get<Label>("literal").Text(), "okGut");
}

TEST_F(TextTest, FindsCaretsAndLinks) {
  const Label& label = LabelWith("width='80' align='topRight'", "äb [url=there]link[/url]\ncd");
  // Offsets count bytes of the source with its markup: "ä" takes 0 and 1, the opening tag 4 to 14,
  // the closing tag 19 to 24 and the line break 25. The list leaves out places inside a character
  // or a tag, as a caret there could not be told from its neighbour.
  for (const size_t offset : {0, 2, 3, 15, 16, 25, 26, 27, 28}) {
    EXPECT_EQ(label.OffsetAt(label.CaretAt(offset).Center()), offset);
  }
  EXPECT_EQ(label.OffsetAt({999, 999}), 25u);
  // Right aligned in a width of 80 around the centre, the end of the text is at 40.
  EXPECT_NEAR(label.CaretAt(28).x, 40, 0.01);
  EXPECT_EQ(label.LinkAt(label.CaretAt(16).Center()), "there");
  EXPECT_EQ(label.LinkAt(label.CaretAt(2).Center()), std::nullopt);
  EXPECT_EQ(label.LinkAt(label.CaretAt(16).Center() + Vector2{0, 40}), std::nullopt);
}

TEST_F(TextTest, AnIHasItsDotInEverySize) {
  const Font::Glyph dotted = FontNamed("display").GlyphFor(U'i');
  for (int32_t size = 12; size <= 40; ++size) {
    const GlyphPixels drawn = dotted.face->Render({.index = dotted.shape.index, .size = size * 64});
    const auto rows = [&](int from, int to) {
      return std::span(drawn.coverage).subspan(from * drawn.width, (to - from) * drawn.width);
    };
    // The search starts at row 1 so that at least one row is left above the gap for the dot; the
    // maximum of an empty range is undefined.
    int gap = 1;  // the row with the least ink in its darkest place
    for (int row = 1; row < drawn.height / 2; ++row) {
      if (std::ranges::max(rows(row, row + 1)) < std::ranges::max(rows(gap, gap + 1))) gap = row;
    }
    EXPECT_LT(std::ranges::max(rows(gap, gap + 1)), 64) << size;
    EXPECT_GT(std::ranges::max(rows(0, gap)), 192) << size;
  }
}

TEST_F(TextTest, GlyphsAreDrawnForTheWindowAndCanBePreloaded) {
  SetScreen(1920, 1080);
  // The screen size has to be set before this, as glyphs are drawn for the window's pixels.
  // Preloaded for another size they would not serve the label, and the count would grow.
  FontNamed("body").Preload("H", 18);
  const size_t preloaded = Service<GlyphCache>().Count();
  const Label& label = LabelWith("", "HHH");
  RunFrames();
  EXPECT_EQ(Service<GlyphCache>().Count(), preloaded);
  for (const int height : {1080, 2160}) {
    SetScreen(1920, height);
    RunFrames();
    const auto& quad = label.Geometry().vertices;
    // The interface is 720 units high, so a quad must span 1.5 texels for each unit at 1080 and 3
    // at 2160. Texture coordinates count texels here, downwards, hence the reversed difference.
    EXPECT_NEAR((quad[1].position.y - quad[0].position.y) * height / 720,
                quad[0].uv.y - quad[1].uv.y, 0.01);
  }
}

TEST_F(TextTest, ALabelRefillsWhenTheGlyphSheetIsBegunAnew) {
  const Label& label = LabelWith("", "H");
  RunFrames();
  GlyphCache& glyphs = Service<GlyphCache>();
  // Every size adds new glyphs, until the sheet is full and begun anew, which raises the
  // generation from 0.
  for (int32_t size = 250; glyphs.Generation() == 0; --size)
    FontNamed("body").Preload("MW@%", size);
  RunFrames();
  const Vector2 corner = label.Geometry().vertices[1].uv;
  EXPECT_GT(corner.y, 100) << "it is below the large glyphs now";
}

TEST_F(TextTest, AThousandLettersFitOnTheSheetOfALargeWindow) {
  SetScreen(6016, 3384);
  std::string letters;
  for (const auto& [first, last] :
       {std::pair{0xC0, 0x24F}, {0x391, 0x3CE}, {0x400, 0x481}, {0x48A, 0x52F}, {0x1E00, 0x1EFF}}) {
    for (int letter = first; letter <= last; ++letter) AppendUtf8(letters, letter);
  }
  LabelWith("width='1350'", letters);
  RunFrames();
  // The ranges hold 1014 letters. Had they no room together, each frame would begin the sheet anew
  // and the generation would go on rising.
  const uint32_t generation = Service<GlyphCache>().Generation();
  RunFrames(5);
  EXPECT_EQ(Service<GlyphCache>().Generation(), generation);
}

TEST_F(TextTest, TheTypewriterPausesAfterASentenceAndFinishesOnce) {
  Label& label = LabelWith("", "a[b]b. cd");
  Typewriter& typewriter = label.Object().Add<Typewriter>();
  // Just over one letter for each frame of a tenth of a second, so that rounding can't hold one
  // back.
  typewriter.charactersPerSecond = 10.01f;
  typewriter.stopSeconds = 0.5f;
  int finished = 0;
  const Subscription counting = typewriter.finished.Subscribe([&] { ++finished; });
  std::string shown;
  for (int frame = 0; frame < 12; ++frame) {
    RunFrames();
    shown += std::to_string(label.Geometry().vertices.size() / 4);
  }
  // The full stop is out in the third frame. Five frames of pause and one for the space, which has
  // no quad, keep the count at 3 until the tenth; the tags never count.
  EXPECT_EQ(shown, "123333333455");
  EXPECT_EQ(finished, 1);

  label.SetText("another");
  RunFrames(2);
  // A new text starts from the beginning and can report its end again, but calling Finish twice
  // reports it once.
  EXPECT_EQ(label.Geometry().vertices.size(), 4u);
  typewriter.Finish();
  typewriter.Finish();
  RunFrames();
  EXPECT_EQ(label.Geometry().vertices.size(), 7 * 4u);
  EXPECT_EQ(finished, 2);
}

}  // namespace
}  // namespace vorn
