/*
 * Renders the voices of a recipe one by one to WAV files in the scratch folder, then mixes them
 * into one file and returns its bytes. Lines with "all" are collected along the way and applied to
 * the mix, so it doesn't matter where in the recipe they stand.
 */
#include "asset_packer/make_assets/sound_recipe.h"

#include <fmt/format.h>

#include <sstream>
#include <vector>

#include "asset_packer/make_assets/run_sox.h"
#include "engine/templates/element.h"
#include "engine/templates/setting_text.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

using Arguments = std::vector<std::string>;

// A "#" within a word is a sharp.
Arguments WordsBeforeComment(std::string_view line) {
  Arguments words;
  for (const std::string_view word : Words(line)) {
    // "sine C#5 # high" gives "sine" and "C#5".
    if (word.starts_with('#')) break;
    words.emplace_back(word);
  }
  return words;
}

void Append(Arguments& arguments, const Arguments& more) {
  arguments.insert(arguments.end(), more.begin(), more.end());
}

}  // namespace

std::string MakeSound(std::string_view recipe, const std::string& fileName,
                      const std::filesystem::path& scratch) {
  const Arguments kAtMostFiveMinutes = {"trim", "0", "300"};  // a synth without a length has no end
  const Folder folder(std::filesystem::absolute(scratch));
  std::filesystem::create_directories(scratch);

  Arguments mix, onTheMix;
  int voices = 0;
  std::istringstream lines{std::string(recipe)};
  FilePlace place{fileName};
  for (std::string line; std::getline(lines, line);) {
    // Counted before blank lines are skipped, so that a mistake names the right line.
    ++place.line;
    const Arguments words = WordsBeforeComment(line);
    if (words.empty()) continue;
    if (words[0] == "all") {
      Append(onTheMix, {words.begin() + 1, words.end()});
      continue;
    }
    const std::string voice = folder.PathOf(fmt::format("{}.wav", ++voices));
    // The rate and the channel belong to the null input "-n", the 32 bits to the voice's file.
    Arguments arguments = {"-r", "44100", "-c", "1", "-n", "-b", "32", voice};
    Append(arguments, words);
    Append(arguments, kAtMostFiveMinutes);
    At(place, [&] { RunSox(arguments, folder); });
    // Without a volume of its own, SoX would turn each of n mixed inputs down to 1/n, and a
    // further voice would make the others quieter.
    Append(mix, {"-v", "1", voice});
  }

  if (voices == 0) FailAt({fileName}, "it has no voice");
  // SoX mixes two inputs or more; a single voice is simply converted.
  if (voices > 1) mix.insert(mix.begin(), "-m");
  Append(mix, {"-b", "16", folder.PathOf("mix.wav")});
  Append(mix, onTheMix);
  At({fileName}, [&] { RunSox(mix, folder); });
  std::string sound = folder.ReadRequired("mix.wav");
  std::filesystem::remove_all(scratch);
  return sound;
}

}  // namespace vorn
