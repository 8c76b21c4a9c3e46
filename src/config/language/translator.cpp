/*
 * Turns a key into the text a player reads. Resolve tries the faction's wording and then the plain
 * key, first in the current config and then in the packaged one; Lookup picks the language and
 * reports gaps; Tran puts in the caller's replacements and then the standard marks. Names put in
 * for marks go through Lookup again, so that recursion is limited by depth. Each constructor
 * registers the object with Lang, and the destructor takes it out again.
 */
#include "config/language/translator.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <utility>

#include "config/access/config.h"
#include "config/entities/faction_ids.h"
#include "config/language/translation.h"
#include "config/settings/device_settings.h"
#include "foundation/logging/logger.h"
#include "records/record.h"

namespace vorn {

using langconfig::Translation;

namespace {

// Such as "[Min] - [Max]", which serves in any language.
bool IsWithoutWords(std::string_view text) {
  // In "[Min] - [Max]" the letters lie within brackets, so none counts; "Level [Min]" fails at its
  // "L".
  bool inMark = false;
  return std::ranges::none_of(text, [&inMark](char letter) {
    if (letter == '[' || letter == ']') inMark = letter == '[';
    return !inMark && std::isalpha(static_cast<unsigned char>(letter));
  });
}

constexpr int kMaxMarksOfAKind = 10;  // in one text; further ones stay as they are
// A name may hold marks itself ("[UserFaction] medals"), even its own; what is in theirs stays.
constexpr int kMaxNameDepth = 2;

// Language configs mark a faction's wording of a text in either of two ways.
std::array<std::string_view, 2> SuffixesOf(std::string_view factionId) {
  // Any id other than this one gets the second pair.
  if (factionId == Constants::FACTION_LUMARCH_ID) return {"_A", Constants::FACTION_LUMARCH_SUFFIX};
  return {"_D", Constants::FACTION_VORTHANE_SUFFIX};
}

// Most texts have no such mark, so the value is only worked out for one that has.
template <class GetValue>
void ReplaceMark(std::string& text, std::string_view mark, GetValue getValue) {
  size_t start = text.find(mark);
  if (start == std::string::npos) return;
  const std::string value = getValue();
  for (int count = 0; count < kMaxMarksOfAKind && start != std::string::npos; ++count) {
    text.replace(start, mark.size(), value);
    // The search goes on behind the inserted value. A value that contains its own mark would
    // otherwise be expanded again and again.
    start = text.find(mark, start + value.size());
  }
}

}  // namespace

Translator::Translator(Config& config, DeviceSettings& settings)
    : config_(&config), settings_(&settings) {
  Lang::SetTranslator(this);
}

Translator::Translator(Config& config, std::string_view language)
    : config_(&config), ownLanguage_(language) {
  Lang::SetTranslator(this);
}

Translator::Translator(langconfig::LangConfig texts, std::string_view language)
    : ownTexts_(std::move(texts)), ownLanguage_(language) {
  // Linking waits until the texts sit in their final place in ownTexts_, and Lang learns of this
  // object only once they are linked.
  veskel::VeskelRoot root;
  root.Register(ownTexts_);
  veskel::Link(ownTexts_, root);
  Lang::SetTranslator(this);
}

Translator::~Translator() {
  Lang::SetTranslator(nullptr);
}

std::string Translator::Tran(std::string_view id, Replacements replacements,
                             std::optional<std::string_view> fallback, Wording wording) const {
  // With replacements an empty key still goes on, so that a fallback can be filled in.
  if (id.empty() && replacements.empty()) return {};
  // The caller's replacements go first, so a standard mark inside one of their values is filled in
  // as well.
  return MakeStandardReplacements(Lang::ReplaceString(Lookup(id, fallback, wording), replacements),
                                  wording.factionId.value_or(""));
}

bool Translator::HasTran(std::string_view id) const {
  const Translation* record = FindRecord(id, Texts());
  return record && HasText(*record, CurrentLanguage());
}

std::string_view Translator::CurrentLanguage() const {
  // Only the client's constructor sets settings_; the tools' ones leave it null and use their own
  // language.
  return settings_ ? settings_->Language() : ownLanguage_;
}

std::optional<std::string> Translator::Find(std::string_view id) const {
  // Unlike Tran, this goes past Lookup, so an unknown key is not logged and gives no value.
  const Translation* record = Resolve(id, Wording::OfPlayer());
  if (!record) return std::nullopt;
  return MakeStandardReplacements(GetText(*record, CurrentLanguage()), {});
}

std::string Translator::MakeTemporaryTran(std::string id, std::string text) {
  if (FindRecord(id, Texts())) return id;
  // Texts made beside another language config are dropped before this one takes their place.
  if (temporariesOf_ != &Texts()) temporaries_.clear();
  temporariesOf_ = &Texts();

  Translation& record = temporaries_[id];
  record.id = id;
  auto& entry = record.extensions.emplace_back();
  // Stored under the fallback language, so that it shows in whichever language is current.
  entry.key = Lang::kFallbackLanguage;
  entry.value = std::move(text);
  return id;
}

// ---- From a key to its text ----

const langconfig::LangConfig& Translator::Texts() const {
  return config_ ? config_->langHandle.Data() : ownTexts_;
}

const Translation* Translator::FindRecord(std::string_view id,
                                          const langconfig::LangConfig& texts) const {
  if (id.empty()) return nullptr;
  if (const Translation* record = texts.GetTranslationById(id)) return record;
  // Temporary texts belong to one config. A search in the packaged one passes them by unless they
  // were made for it.
  if (temporariesOf_ != &texts) return nullptr;
  const auto temporary = temporaries_.find(id);
  return temporary == temporaries_.end() ? nullptr : &temporary->second;
}

const Translation* Translator::Resolve(std::string_view id, Wording wording) const {
  // The player's faction takes precedence over a given one, which stays in force if the player has
  // none.
  if (const auto* players = wording.ofPlayer ? FactionOrPlayers({}) : nullptr) {
    wording.factionId = players->id;
  }
  const auto findIn = [&](const langconfig::LangConfig& texts) -> const Translation* {
    if (wording.factionId) {
      // For "troop-x" and the first faction this tries "troop-x_A", then the key with the other
      // suffix, then "troop-x" itself.
      for (const std::string_view suffix : SuffixesOf(*wording.factionId)) {
        const Translation* record = FindRecord(std::string(id).append(suffix), texts);
        if (record) return record;
      }
    }
    return FindRecord(id, texts);
  };
  // The current config is searched completely first, so its plain text wins over a faction's
  // wording in the packaged one.
  const Translation* record = findIn(Texts());
  return record || !config_ ? record : findIn(config_->langHandle.BakedConfig());
}

std::string Translator::Lookup(std::string_view id, std::optional<std::string_view> fallback,
                               Wording wording) const {
  const Translation* record = Resolve(id, wording);
  if (!record) {
    ReportMissing(id, fallback);
  } else if (!HasText(*record, CurrentLanguage()) && Texts().GetLanguageById(CurrentLanguage())) {
    // No fallback is passed on, since the caller's can't excuse a gap in a record that exists.
    ReportMissing(id, {});  // a device may be set to a language that the game isn't written in
  }
  // A record that was found wins over the caller's fallback, even if GetText has only its id to
  // show.
  if (record) return GetText(*record, CurrentLanguage());
  return fallback ? std::string(*fallback) : "*" + std::string(id) + "*";
}

void Translator::ReportMissing(std::string_view id,
                               std::optional<std::string_view> fallback) const {
  // Of what comes from outside, a plain name may stand in the place of a key.
  if (!config_ || fallback == id || (fallback && IsWithoutWords(*fallback))) return;
  // The set holds keys without the language, so a key reported in one language stays quiet in the
  // next.
  if (!reportedMissing_.emplace(id).second) return;
  // The message has the form of the missing entry; doubled braces are how fmt writes single ones.
  Logger::ErrorCh(LogChannels::Config, 0,
                  fmt::format("The language config lacks a text: translations {{ id: \"{}\" "
                              "extensions {{ key: \"{}\" value: \"...\" }} }}",
                              id, CurrentLanguage()));
}

// ---- The marks that every text may hold ----

std::string Translator::MakeStandardReplacements(std::string text,
                                                 std::string_view factionId) const {
  FillInNames(text, factionId, 0);
  return text;
}

const config::FactionConfig* Translator::FactionOrPlayers(std::string_view factionId) const {
  if (!config_) return nullptr;
  const auto* named =
      factionId.empty() ? nullptr : config_->gameHandle.Data().GetFactionConfigById(factionId);
  // An unknown id falls back to the player's faction just as an empty one does. The result can
  // still be null, so callers must check.
  return named ? named : config_->player.faction();
}

void Translator::FillInNames(std::string& text, std::string_view factionId, int depth) const {
  // The text itself has depth 0 and a name put into it depth 1. If the points are called
  // "[UserFaction] medals", the faction's name is still filled in, but marks within that name
  // stay.
  if (depth == kMaxNameDepth || text.find('[') == std::string::npos) return;
  const auto nameOf = [&](std::string_view key) {
    std::string name = key.empty() ? "" : Lookup(key, {}, Wording::OfPlayer());
    // Marks inside a name go by the player's faction, not by the one given for the outer text.
    FillInNames(name, {}, depth + 1);
    return name;
  };
  // Without a faction its marks stay in the text. The closing bracket is part of each mark, so
  // "[UserFaction]" does not match the start of "[UserFactionSingular]".
  if (const config::FactionConfig* faction = FactionOrPlayers(factionId)) {
    ReplaceMark(text, "[UserFaction]", [&] { return nameOf(faction->name); });
    ReplaceMark(text, "[UserFactionSingular]", [&] { return nameOf(faction->nameSingular); });
    if (const config::FactionConfig* rival = faction->rivalFaction()) {
      ReplaceMark(text, "[UserRivalFaction]", [&] { return nameOf(rival->name); });
      ReplaceMark(text, "[UserRivalFactionSingular]", [&] { return nameOf(rival->nameSingular); });
    }
  }
  // Needs no faction, and without a config the default name serves as the key.
  ReplaceMark(text, "[EventPointsName]",
              [&] { return nameOf(config_ ? config_->player.pointsName() : kDefaultPointsName); });
}

}  // namespace vorn
