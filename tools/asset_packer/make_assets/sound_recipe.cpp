#include "asset_packer/make_assets/sound_recipe.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <sstream>
#include <vector>

#include "engine/templates/element.h"
#include "engine/templates/setting_text.h"
#include "foundation/text/split.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

using Arguments = std::vector<std::string>;

// It draws the same noise each time, and clipping, of which it only warns, counts as a failure.
void RunSox(const Arguments& arguments, const Folder& scratch) {
  std::vector<const char*> argv = {"sox", "-R", "-D"};
  for (const std::string& argument : arguments) argv.push_back(argument.c_str());
  argv.push_back(nullptr);

  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, scratch.PathOf("said").c_str(),
                                   O_WRONLY | O_CREAT | O_TRUNC, 0600);
  pid_t process = 0;
  const int error = posix_spawnp(&process, argv[0], &actions, nullptr,
                                 const_cast<char* const*>(argv.data()), environ);
  posix_spawn_file_actions_destroy(&actions);
  if (error != 0) throw std::system_error(error, std::generic_category(), "sox");

  int status = 0;
  ::waitpid(process, &status, 0);
  const std::string said(Trim(scratch.ReadRequired("said")));
  if (status == 0 && said.find("clipped") == std::string::npos) return;
  throw Mistake(said.empty() ? "sox has failed" : said);
}

// A "#" within a word is a sharp.
Arguments WordsBeforeComment(std::string_view line) {
  Arguments words;
  for (const std::string_view word : Words(line)) {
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
    ++place.line;
    const Arguments words = WordsBeforeComment(line);
    if (words.empty()) continue;
    if (words[0] == "all") {
      Append(onTheMix, {words.begin() + 1, words.end()});
      continue;
    }
    const std::string voice = folder.PathOf(fmt::format("{}.wav", ++voices));
    Arguments arguments = {"-r", "44100", "-c", "1", "-n", "-b", "32", voice};
    Append(arguments, words);
    Append(arguments, kAtMostFiveMinutes);
    At(place, [&] { RunSox(arguments, folder); });
    Append(mix, {"-v", "1", voice});
  }

  if (voices == 0) FailAt({fileName}, "it has no voice");
  if (voices > 1) mix.insert(mix.begin(), "-m");
  Append(mix, {"-b", "16", folder.PathOf("mix.wav")});
  Append(mix, onTheMix);
  At({fileName}, [&] { RunSox(mix, folder); });
  std::string sound = folder.ReadRequired("mix.wav");
  std::filesystem::remove_all(scratch);
  return sound;
}

}  // namespace vorn
