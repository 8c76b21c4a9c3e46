/*
 * Turns a script into sounds: espeak-ng speaks the words, then SoX applies the speaker's effects.
 * The script is read once from top to bottom with the current speaker of each language kept in a
 * map, so a speaker must stand above the lines that need it, and a later one replaces it from
 * there on.
 */
#include "asset_packer/make_assets/speech.h"

#include <fmt/format.h>

#include <sstream>
#include <vector>

#include "asset_packer/make_assets/run_sox.h"
#include "engine/templates/element.h"
#include "foundation/text/split.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

struct Speaker {
  std::string voice;
  std::vector<std::string> effects;
};

std::string Speak(const Speaker& speaker, const std::string& words, const Folder& scratch) {
  // Both files are used again for the next line, so the result is read into memory before
  // returning.
  const std::string spoken = scratch.PathOf("spoken.wav");
  // After "--" words that begin with a hyphen are spoken and not taken for an option.
  RunProgram({"espeak-ng", "-v", speaker.voice, "-w", spoken, "--", words}, scratch);
  std::vector<std::string> arguments = {spoken, scratch.PathOf("line.wav")};
  arguments.insert(arguments.end(), speaker.effects.begin(), speaker.effects.end());
  RunSox(arguments, scratch);
  return scratch.ReadRequired("line.wav");
}

}  // namespace

std::map<std::string, std::string> MakeSpeech(std::string_view script, const std::string& fileName,
                                              const std::filesystem::path& scratch) {
  const Folder folder(std::filesystem::absolute(scratch));
  std::filesystem::create_directories(scratch);
  std::map<std::string, Speaker> speakers;  // by language
  std::map<std::string, std::string> sounds;

  std::istringstream lines{std::string(script)};
  FilePlace place{fileName};
  for (std::string text; std::getline(lines, text);) {
    ++place.line;
    if (Trim(text).empty() || text.starts_with('#')) continue;
    std::istringstream line(text);
    std::string name, language, words;
    line >> name >> language;
    if (name == "speaker") {
      // The empty value clears the effects of an earlier speaker, which would otherwise pile up.
      Speaker& speaker = speakers[language] = {};
      line >> speaker.voice;
      for (std::string word; line >> word;) speaker.effects.push_back(word);
      continue;
    }
    // Takes the rest of the line as it is, with the spaces between the words.
    std::getline(line, words);
    At(place, [&] {
      const auto speaker = speakers.find(language);
      if (speaker == speakers.end()) throw Mistake(fmt::format("nobody speaks \"{}\"", language));
      // "victory en" becomes "victory_en", so the same name may come back in another language.
      const std::string sound = name + "_" + language;
      if (!sounds.emplace(sound, Speak(speaker->second, std::string(Trim(words)), folder)).second) {
        throw Mistake(fmt::format("\"{}\" is said twice", sound));
      }
    });
  }
  std::filesystem::remove_all(scratch);
  return sounds;
}

}  // namespace vorn
