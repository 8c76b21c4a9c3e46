/*
 * Checks how XML templates become objects: how settings are bound, how parts with parameters and
 * slots are put together, what a copy refers to and how mistakes are reported. Small components
 * declare settings of many kinds, and the fixture writes a theme and a part called card that the
 * tests build on. Make loads and instantiates a text that has to be right, while MistakeIn returns
 * the message for a wrong one. The last test shows that assets go when their source is unmounted.
 */
#include "engine/templates/object_template.h"

#include <gtest/gtest.h>

#include "engine/support/test_scene.h"
#include "engine/templates/settings.h"

namespace vorn {
namespace {

enum class Mood { kCalm, kCross = 5, kGlad };
// Has to repeat the names and the value given in Mood. Calm is 0, cross 5 and glad, which follows
// it, 6.
constexpr std::string_view NamesOf(Mood) {
  return "calm cross=5 glad";
}

struct Paint : Asset {
  void Declare(Settings& settings) override { settings.Add("color", color); }
  Color color;
};
REGISTER_ASSET(Paint, "paint");

struct Note : Component {
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("text", text);
    settings.Add("size", size);
    settings.Add("color", color);
    settings.Add("onTap", onTap);
  }
  std::string text;
  int32_t size = 1;
  Color color;
  ActionCall onTap;
};
REGISTER_ELEMENT(Note, "note");

// Takes over the settings of Note, so it can stand in for one where a template is overridden.
struct LoudNote : Note {};
REGISTER_COMPONENT(LoudNote);

struct Board : Component {
  struct Row {
    void Declare(Settings& settings) {
      // Unlike Add, this makes a <row> without a note a mistake.
      settings.Require("note", note);
      settings.Add("weight", weight);
    }
    Handle<Note> note;
    float weight = 1;
  };
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("heading", heading);
    settings.Add("mood", mood);
    settings.Add("curve", curve);
    settings.Add("pins", pins);
    settings.Add("row", rows);
    settings.Add("paint", paint);
    settings.Add("next", next);
    settings.Action("Count", this, &Board::Count);
  }
  void Count(int32_t more) { count += more; }
  // Keeps what the heading said at that moment, to show that references and their settings are
  // there before OnCreated.
  void OnCreated() override { headingAtCreation = heading ? heading->text : ""; }

  // If the XML doesn't set it, it is bound to the object with the id "heading" in the same
  // template. An explicit heading="" leaves it empty.
  Handle<Note> heading;
  Mood mood = Mood::kCalm;
  Curve curve;
  // Optional, to tell pins that weren't given from pins="", which is an empty list.
  std::optional<std::vector<Handle<SceneObject>>> pins;
  std::vector<Row> rows;
  Handle<Paint> paint;
  Handle<ObjectTemplate> next;
  int32_t count = 0;
  std::string headingAtCreation;
};
REGISTER_COMPONENT(Board);

struct Templates : testing::Test, TestScene {
  Templates() {
    // The style "note" applies to a <note> that names no style. "huge" builds on "big": it
    // replaces the size 30 by 40 and keeps the colour.
    Write("theme.xml", R"(<theme>
      <color name="ink" value="#0000ff"/>
      <layer name="ui" index="5"/>
      <style name="note" size="2"/>
      <style name="big" size="30" color="ink 50%"/>
      <style name="huge" style="big" size="40"/>
    </theme>)");
    // Without a title the heading is left out. Content goes into the unnamed slot inside body,
    // unless it asks for "foot", where it replaces plainFoot.
    Write("card.xml", R"(<part title="" onTap="" look="big">
      <object>
        <note id="heading" if="{title}" text="{title}!" style="{look}" onTap="{onTap}"/>
        <object name="body"><slot/></object>
        <slot name="foot"><note name="plainFoot"/></slot>
      </object>
    </part>)");
  }

  static Note& NoteAt(SceneObject& root, std::string_view path) {
    // The handle makes a wrong path throw instead of following a null pointer.
    return *Handle(root.FindChild(path))->Get<Note>();
  }
};

TEST_F(Templates, SettingsOfEveryKindAreBoundBeforeCreation) {
  Write("red.xml", R"(<paint color="#ff0000"/>)");
  // This is the first template made here and so is "test1" itself. Its next refers to it, which is
  // allowed, unlike a <use> of itself.
  SceneObject& root = Make(R"(
    <object layer="ui" position="1 2 3" scale="2">
      <Board mood="glad" curve="0 0, 2 4" pins="a, , heading" paint="red" next="test1">
        <row note="a" weight="0.5"/><row note="heading"/>
      </Board>
      <note id="heading" text="Hello" style="huge"/>
      <note id="a" active="false"><Board pins=""><paint color="ink"/></Board></note>
      <object id="b"><Board heading=""/></object>
    </object>)");
  const Board& board = *root.Get<Board>();
  SceneObject *a = root.FindChild("a"), *heading = root.FindChild("heading");
  EXPECT_EQ(board.headingAtCreation, "Hello");
  EXPECT_EQ(board.mood, Mood::kGlad);
  // Straight from 0 0 to 2 4, so 0.5 gives 1.
  EXPECT_FLOAT_EQ(board.curve.At(0.5f), 1);
  // The gap between the commas stays as an empty handle, so later entries keep their places.
  EXPECT_EQ(board.pins, (std::vector<Handle<SceneObject>>{a, nullptr, heading}));
  ASSERT_EQ(board.rows.size(), 2u);
  EXPECT_EQ(board.rows[0].note, a->Get<Note>());
  EXPECT_EQ(board.rows[0].weight, 0.5f);
  EXPECT_EQ(board.paint->color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(board.next->Root().Get<Board>()->mood, Mood::kGlad);
  EXPECT_EQ(board.heading->size, 40);
  // From "big" by way of "huge": ink is blue, and 50% becomes an alpha of 0.5.
  EXPECT_EQ(board.heading->color, (Color{0, 0, 1, 0.5f}));
  EXPECT_EQ(a->Get<Note>()->size, 2);
  EXPECT_EQ(a->Get<Board>()->paint->color, (Color{0, 0, 1, 1}));
  EXPECT_TRUE(a->Get<Board>()->pins.value().empty());
  EXPECT_FALSE(root.FindChild("b")->Get<Board>()->pins);
  EXPECT_FALSE(root.FindChild("b")->Get<Board>()->heading);
  // Taken over from the root, as a has no layer of its own.
  EXPECT_EQ(a->layer, 5);
  EXPECT_FALSE(a->IsActive());
  EXPECT_EQ(heading->Position(), (Vector3{1, 2, 3}));
  EXPECT_EQ(root.name, "test1");
}

TEST_F(Templates, PartsTakeParametersContentAndOverrides) {
  // The raw string needs a delimiter of its own, because Count(3) is followed by a quote, which
  // would end a plain one.
  SceneObject& root = Make(R"x(
    <use template="card" title="Outer" onTap="Count(3)">
      <Board><row note="inner.heading"/></Board>
      <use template="card" id="inner" title="Inner" look="">
        <with id="heading" size="7"><LoudNote color="ink"/></with>
        <note id="ownFoot" slot="foot"/>
      </use>
      <use template="card" id="bare"/>
    </use>)x");
  Board& board = *root.Get<Board>();
  EXPECT_EQ(board.heading->text, "Outer!");
  EXPECT_EQ(board.heading->size, 30);

  const Note& inner = NoteAt(root, "body/inner/heading");
  // An id inside a part is reached through the id of its <use>, here "inner.heading".
  EXPECT_EQ(board.rows.at(0).note, &inner);
  EXPECT_EQ(inner.ClassName(), "LoudNote");
  // The LoudNote has replaced the Note rather than joined it, and has kept its text.
  EXPECT_EQ(inner.Object().Components().size(), 1u);
  EXPECT_EQ(inner.text, "Inner!");
  EXPECT_EQ(inner.size, 7);
  // The inner card was given no onTap, and it doesn't get the one of the card around it.
  EXPECT_FALSE(inner.onTap);

  EXPECT_TRUE(root.FindChild("body/inner/ownFoot"));
  EXPECT_FALSE(root.FindChild("body/inner/plainFoot"));
  EXPECT_TRUE(root.FindChild("body/bare/plainFoot"));
  // No title was given, so the condition on the heading failed.
  EXPECT_FALSE(root.FindChild("body/bare/heading"));

  board.heading->onTap();
  EXPECT_EQ(board.count, 3);
}

TEST_F(Templates, APartDoesNotTakeWhatItLacksFromItsUser) {
  Write("blank.xml", "<object><Board/></object>");
  SceneObject& root = Make("<object><note id='heading'/><use template='blank'/></object>");
  // The id "heading" exists only in the template that uses this one, and a part looks for it only
  // among its own.
  EXPECT_FALSE(root.GetInChildren<Board>()->heading);
}

TEST_F(Templates, ACopyRefersToItsOwnPartsAndToTheSameOutsiders) {
  SceneObject& root = Make(R"x(
    <object><Board/>
      <note id="heading"/>
      <object id="cell"><Board pins="own"/><note id="own" onTap="Count(1)"/></object>
    </object>)x");
  // Changed after loading, so a copy made from the template instead of the living object would
  // lack it.
  NoteAt(root, "cell/own").text = "changed";
  SceneObject& copy =
      Instantiate(*root.FindChild("cell"), &root, [](SceneObject& made) { made.name = "copy"; });
  // Inside the copied branch references go to the copy's own objects; the heading lies outside and
  // stays the same one.
  EXPECT_EQ(copy.Get<Board>()->pins->at(0), root.FindChild("copy/own"));
  EXPECT_EQ(copy.Get<Board>()->heading, &NoteAt(root, "heading"));
  EXPECT_EQ(NoteAt(copy, "own").text, "changed");

  // Reaches the Board of the copy and not that of the original, as the counts below show.
  NoteAt(copy, "own").onTap();
  EXPECT_TRUE(root.Broadcast("Count", 10));
  // Send reaches only the root itself, Broadcast also what is below. The text "100" is turned into
  // the number that Count takes.
  EXPECT_TRUE(root.Send("Count", std::string("100")));
  EXPECT_FALSE(root.Send("Unknown"));
  // 1 from the tap and 10 from the broadcast. The root has 10 + 100, the original cell just 10.
  EXPECT_EQ(copy.Get<Board>()->count, 11);
  EXPECT_EQ(root.FindChild("cell")->Get<Board>()->count, 10);
  EXPECT_EQ(root.Get<Board>()->count, 110);
}

TEST_F(Templates, AMistakeNamesItsFileAndLine) {
  // Its mistake is in its third line, and the message must name this file and not the one that
  // refers to it.
  Write("broken.xml", "<object>\n\n<note size='x'/></object>");
  const std::pair<const char*, const char*> cases[] = {
      {"<object>\n<note></object>", "bad.xml:2: Start-end tags mismatch"},
      {"<object>\n<nose/></object>", "bad.xml:2: <nose> is not known"},
      {"<note>\n<nose/></note>", "bad.xml:2: <nose> is not known in <note>"},
      {"<object><Bored/></object>", "bad.xml:1: there is no component <Bored>"},
      {"<note\n\n sise='1'/>", "bad.xml:3: <note> has no setting \"sise\""},
      {"<note size='1.5'/>", "bad.xml:1: \"1.5\" is not a whole number"},
      {"<note color='pink'/>", "bad.xml:1: the theme has no colour \"pink\""},
      {"<note style='tiny'/>", "bad.xml:1: the theme has no style \"tiny\""},
      {"<note onTap='Jump'/>", "bad.xml:1: nothing here has the action \"Jump\""},
      {"<note><Board mood='x'/></note>", "bad.xml:1: \"x\" is not one of: calm cross=5 glad"},
      {"<note><Board>\n<row/></Board></note>", "bad.xml:2: <row> needs \"note\""},
      {"<note><Board heading='x'/></note>", "bad.xml:1: there is no id \"x\""},
      {"<object id='heading'><Board/></object>", "bad.xml:1: \"heading\" has no Note"},
      {"<note id='a'><note id='a'/></note>", "bad.xml:1: the id \"a\" is given twice"},
      {"<note><Board paint='card'/></note>", "bad.xml:1: the asset \"card\" is no Paint"},
      {"<note><Board next='none'/></note>", "bad.xml:1: there is no asset \"none\""},
      {"<note><Board next='broken'/></note>", "broken.xml:3: \"x\" is not a whole number"},
      {"<note text='{x}'/>", "bad.xml:1: there is no parameter \"x\""},
      {"<use template='bad'/>", "bad.xml:1: a template uses itself"},
      {"<use template='card' title='a'\n look='x'/>", "bad.xml:2: the theme has no style \"x\""},
      {"<use template='card'><note slot='x'/></use>", "bad.xml:1: no slot \"x\""},
      {"<use template='card'><with id='x'/></use>", "bad.xml:1: the template has no id \"x\""},
  };
  for (const auto& [xml, mistake] : cases) EXPECT_EQ(MistakeIn(xml), mistake) << xml;
}

TEST_F(Templates, DamagedTextLoadsOrNamesItsFile) {
  const std::string sound = R"x(<part n="4"><use template="card" title="{n}" onTap="Count({n})">
    <Board curve="smooth 0 0, 1 1" pins="a,"><row note="a"/><paint color="ink 5%"/></Board>
    <note id="a" style="big" layer="ui"/><with id="heading" size="3"/></use></part>)x";
  // The text has to load undamaged first, or the mistakes below would prove nothing.
  ASSERT_EQ(MistakeIn(sound), "");
  QVRandom chance;
  for (int i = 0; i < 3000; ++i) {
    std::string text = sound;
    const auto anywhere = [&] { return chance.Range(0, static_cast<int32_t>(text.size()) - 1); };
    // Replaces a few characters by a piece from elsewhere in the text. Both places are drawn
    // before the text changes, while it is as long as sound, so substr can't start beyond the end.
    text.replace(anywhere(), chance.Range(0, 3), sound.substr(anywhere(), chance.Range(0, 6)));
    const std::string mistake = MistakeIn(text);
    // Either the damage did no harm or the message gives a file and line. An exception other than
    // AssetError would pass through MistakeIn and fail the test.
    EXPECT_TRUE(mistake.empty() || mistake.find(".xml:") != mistake.npos) << mistake;
  }
}

TEST_F(Templates, AssetsEndWithTheirSource) {
  struct OneFile : AssetSource {
    std::optional<std::string> Read(std::string_view file) const override {
      return file == "red.xml" ? std::optional<std::string>("<paint/>") : std::nullopt;
    }
  };
  Assets& assets = Service<Assets>();
  const AssetSource& source = assets.Mount(std::make_unique<OneFile>());
  const Handle<Paint> paint = &assets.Load<Paint>("red");
  // The asset that was loaded is found by its name, and it is the same object.
  EXPECT_EQ(paint, assets.Find("red"));
  assets.Unmount(source);
  // Unmounting has destroyed the asset, so handles to it are empty and its name is unknown again.
  EXPECT_FALSE(paint);
  EXPECT_FALSE(assets.Find("red"));
}

}  // namespace
}  // namespace vorn
