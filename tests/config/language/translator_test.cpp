/*
 * Exercises the static Lang lookups against a real Translator, from plain language fallback to
 * faction wording, standard replacements and temporary texts. The fixture inherits the config,
 * settings and translator from ClientTexts and adds two factions that are each other's rival. A
 * test publishes its texts, may call Join() to give the player a faction, and then reads through
 * Lang, which is never handed the translator.
 */
#include "config/language/translator.h"

#include <gtest/gtest.h>

#include <future>

#include "config/language/client_texts.h"
#include "config/language/resource_texts.h"
#include "config/language/translation.h"
#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

class TranslatorTest : public testing::Test, protected ClientTexts {
 protected:
  TranslatorTest() {
    config::GameConfig game;
    for (const auto& [id, rival] : {std::pair("lumarch", "vorthane"), {"vorthane", "lumarch"}}) {
      config::FactionConfig& faction = game.factionConfigs.emplace_back();
      // The names are themselves translation ids: the texts published as "lumarch" and
      // "lumarch-one" supply the wording.
      faction.id = faction.name = id;
      faction.nameSingular = faction.id + "-one";
      faction.rivalFaction_id = rival;
    }
    config.gameHandle.Set(game);
  }

  void Join(std::string id) {
    // Looks the faction up at each call, so no pointer into a game config is kept that a later one
    // could replace.
    config.player.faction = [id] { return Config::Shared().GetFactionConfigById(id); };
  }
};

TEST_F(TranslatorTest, FallsBackToEnglishThenToTheKey) {
  Publish({{"both", "Attack"},
           {"both", "Attaque", "fr"},
           {"english", "Hold [n] of [m]"},
           {"blank", "Retreat"},
           {"blank", "", "fr"},
           {"german", "Angriff", "de"}});
  settings.SetLanguage("fr");
  // With French selected, an empty French text gives the key and not the English text. An id
  // without any record comes back between asterisks, and one whose record has neither language
  // comes back bare. HasTran() counts French alone.
  const struct {
    const char *id, *text;
    bool has;
  } cases[] = {{"both", "Attaque", true}, {"english", "Hold [n] of [m]", false},
               {"blank", "blank", false}, {"german", "german", false},
               {"none", "*none*", false}, {"", "", false}};
  for (const auto& [id, text, has] : cases) {
    EXPECT_EQ(Lang::Tran(id), text);
    EXPECT_EQ(Lang::HasTran(id), has) << id;
    const auto* record = Config::LangConfig().GetTranslationById(id);
    EXPECT_EQ(Lang::Tran(record), record ? text : "");
    EXPECT_EQ(Lang::HasTran(record), has) << id;
  }
  EXPECT_EQ(Lang::Tran("none", ""), "");
  // Values are filled into the caller's fallback as well, and a mark without a value, such as [m]
  // below, stays as written.
  EXPECT_EQ(Lang::Tran("none", {{"n", "3"}}, "[n] left"), "3 left");
  EXPECT_EQ(Lang::Tran("english", {{"n", "3"}}, "unused"), "Hold 3 of [m]");

  settings.SetLanguage("de");
  EXPECT_EQ(Lang::Tran("german"), "Angriff");
}

TEST_F(TranslatorTest, LogsOnceWhatThePlayerReadsInAnotherLanguage) {
  auto texts = WrittenTexts({{"both", "Attack"}, {"both", "Attaque", "fr"}, {"english", "Hold"}});
  // Lists French as a language of the game. Italian isn't listed, and reading "both" in it logs
  // nothing.
  texts.languages.emplace_back().id = "fr";
  config.langHandle.Set(texts);
  const CapturedLog log;
  settings.SetLanguage("it");  // which the game isn't written in
  Lang::Tran("both");
  settings.SetLanguage("fr");
  Lang::Tran("both", "Attack");
  Lang::Tran("range", {{"min", "1"}}, "[min] - 3");
  Lang::Tran("Ada", "Ada");  // a name, and no key
  for (const char* id : {"english", "english", "none"}) Lang::Tran(id, "Hold");
  const std::vector<std::string> lines = log.Lines();
  // "english" is asked for twice but logged once. "range" and "Ada" leave no line, although
  // neither has a text.
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_NE(lines[0].find(R"(id: "english" extensions { key: "fr")"), std::string::npos)
      << lines[0];
  EXPECT_NE(lines[1].find(R"(id: "none" extensions { key: "fr")"), std::string::npos) << lines[1];
}

TEST_F(TranslatorTest, AFactionsWordingGoesFirst) {
  // A suffix marks the wording for a faction: a lumarch player gets k_A before k_L, and a vorthane
  // one gets the V texts. Where there is no such variant, as with "m" for lumarch, the plain key
  // is used.
  Publish({{"k", "common"},
           {"k_A", "A"},
           {"k_D", "D"},
           {"k_L", "hidden by A"},
           {"m", "common"},
           {"m_V", "V"},
           {"k_desc", "about"},
           {"k_desc_L", "about L"}});
  EXPECT_EQ(Lang::Tran("k"), "common");
  Join("lumarch");
  EXPECT_EQ(Lang::Tran("k"), "A");
  EXPECT_EQ(Lang::Tran("k", {}, {}, /*allowFactionLookup=*/false), "common");
  EXPECT_EQ(Lang::Tran("m"), "common");
  // The suffix comes after "_desc". No k_desc_A exists, so the L wording shows here.
  EXPECT_EQ(Lang::TranDesc("k"), "about L");
  EXPECT_EQ(Lang::TranForFaction("m", "vorthane"), "V");
  // An empty faction id selects the D wording.
  EXPECT_EQ(Lang::TranForFaction("k", ""), "D");
  EXPECT_EQ(Lang::TranDescForFaction("k", "vorthane"), "about");
}

TEST_F(TranslatorTest, ThePackagedTextsHaveWhatAnOlderServersLack) {
  Join("lumarch");
  Publish({});
  EXPECT_EQ(Lang::Tran("logged-in-another-reload"), "Play here");
  // HasTran() looks at the published texts alone, although Tran() has just found a packaged one.
  EXPECT_FALSE(Lang::HasTran("logged-in-another-reload"));
  EXPECT_NE(Lang::Tran("tutorial-welcome"), "*tutorial-welcome*");
  Publish({{"tutorial-welcome", "Hello"}});
  EXPECT_EQ(Lang::Tran("tutorial-welcome"), "Hello") << "even if ours has one for each faction";
}

TEST_F(TranslatorTest, FillsInTheNamesOfFactionsAndPoints) {
  Publish(
      {{"all", "[UserFaction] [UserFactionSingular] [UserRivalFaction] [UserRivalFactionSingular]"},
       {"lumarch", "Suns"},
       {"lumarch-one", "Sun"},
       {"vorthane", "Irons"},
       {"vorthane-one", "Iron"},
       {"win", "Win [EventPointsName]!"},
       {"default-event-points", "Points"},
       {"medals", "[UserFactionSingular] medals"}});
  EXPECT_EQ(Lang::Tran("none", "[UserFaction]"), "[UserFaction]");  // there is no player
  EXPECT_EQ(Lang::TranForFaction("all", "vorthane"), "Irons Iron Suns Sun");
  Join("lumarch");
  EXPECT_EQ(Lang::Tran("all"), "Suns Sun Irons Iron");
  // An unknown faction falls back to the player's own.
  EXPECT_EQ(Lang::TranForFaction("all", "unknown"), "Suns Sun Irons Iron");
  // Marks that come in with a value are replaced too.
  EXPECT_EQ(Lang::Tran("none", {{"who", "[UserFaction]"}}, "[who]"), "Suns");

  EXPECT_EQ(Lang::Tran("win"), "Win Points!");
  // The callback returns a translation id, and the marks in its text are filled in as well:
  // "medals" becomes "Sun medals".
  config.player.pointsName = [] { return "medals"; };
  EXPECT_EQ(Lang::Tran("win"), "Win Sun medals!");
  // An empty name is an answer, so the default points name isn't used.
  config.player.pointsName = [] { return ""; };
  EXPECT_EQ(Lang::Tran("win"), "Win !");

  // At most ten marks are replaced: of twelve, the last two stay as they are.
  std::string twelve, ten;
  for (int i = 0; i < 12; ++i) twelve += "[UserFaction]", ten += i < 10 ? "Suns" : "[UserFaction]";
  EXPECT_EQ(Lang::MakeStandardReplacements(twelve), ten);
}

TEST_F(TranslatorTest, ANameThatHoldsItsOwnMarkEnds) {
  Publish({{"lumarch", "<[UserFaction]>"}});
  Join("lumarch");
  // The mark is expanded twice, which adds two pairs of brackets, and the one left inside stays.
  // Without such a limit the text would grow forever.
  EXPECT_EQ(Lang::MakeStandardReplacements("[UserFaction]"), "<<[UserFaction]>>");
}

TEST_F(TranslatorTest, ATemporaryTextLastsAsLongAsItsConfig) {
  Publish({{"known", "Known"}});
  // The id comes back whether or not a temporary text was needed. A published text is not
  // replaced, and neither is an earlier temporary one.
  for (const char* id : {"known", "new"}) EXPECT_EQ(translator.MakeTemporaryTran(id, "First"), id);
  translator.MakeTemporaryTran("new", "Second");
  EXPECT_EQ(Lang::Tran("known"), "Known");
  EXPECT_EQ(Lang::Tran("new"), "First");
  // A new config drops the temporary texts, and adding another one later doesn't bring them back.
  Publish({});
  EXPECT_EQ(Lang::Tran("new"), "*new*");
  translator.MakeTemporaryTran("other", "Other");
  EXPECT_EQ(Lang::Tran("new"), "*new*");
}

TEST_F(TranslatorTest, OtherThreadsGetFallbacks) {
  Publish({{"k", "Text"}});
  const auto tran = [] { return Lang::Tran("k", "Fallback"); };
  EXPECT_EQ(tran(), "Text");
  // std::launch::async runs the lookup on a thread of its own, where the published text isn't
  // used.
  EXPECT_EQ(std::async(std::launch::async, tran).get(), "Fallback");
}

TEST_F(TranslatorTest, NamesAnAmountOfAResource) {
  Publish({{"resource-gold", "Coins"}});
  EXPECT_EQ(GetResourceString(config::ResourceType::Gold, 1500), "1,500 Coins");
}

}  // namespace
}  // namespace vorn
