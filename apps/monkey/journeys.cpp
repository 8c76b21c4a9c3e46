/*
 * Finds a scripted journey and flattens it into lines that can be played one at a time.
 * ChooseJourney() reads each file of a folder through ReadJourney() and lets the seed pick among
 * the suitable ones. Repeated blocks are written out in full, and picture steps give way to a
 * wait.
 */
#include "monkey/journeys.h"

#include <algorithm>
#include <fstream>

#include "command_line.h"
#include "driver/script.h"

namespace vorn {
namespace {

bool SuitsMonkey(const std::vector<std::string>& journey) {
  const auto has = [&](std::string_view line) { return std::ranges::count(journey, line) > 0; };
  return !has("given console") &&         // nobody keeps what a cheat brings
         !has("given asks-email") &&      // he types none that is valid
         !has("give building hangar-3");  // the world has a place for one only
}

}  // namespace

std::filesystem::path ChooseJourney(const std::filesystem::path& fileOrFolder, uint32_t seed) {
  // A file named outright is taken without asking whether it suits.
  if (!std::filesystem::is_directory(fileOrFolder)) return fileOrFolder;
  std::vector<std::filesystem::path> journeys;
  for (const auto& entry : std::filesystem::directory_iterator(fileOrFolder)) {
    if (SuitsMonkey(ReadJourney(entry))) journeys.push_back(entry);
  }
  if (journeys.empty()) throw WrongCall("there is no journey in " + fileOrFolder.string());
  // A folder is listed in no particular order; sorted, the same files and seed give the same
  // journey.
  std::ranges::sort(journeys);
  return journeys[seed % journeys.size()];
}

std::vector<std::string> ReadJourney(const std::filesystem::path& file) {
  std::ifstream script(file);
  std::vector<std::string> lines;
  size_t repetition = 0;  // its first line
  int rounds = 0;
  for (std::string line; std::getline(script, line);) {
    Step step(line);
    if (step.AtEnd()) continue;
    if (step.Take("shot")) {
      lines.emplace_back("wait 0.3");  // as long as that would have taken
    } else if (step.Take("hold")) {
      // Cuts off a picture taken during the hold; without one, find() gives npos and the whole
      // line stays.
      lines.push_back(line.substr(0, line.find(" shot ")));
    } else if (step.Take("repeat")) {
      repetition = lines.size();
      rounds = static_cast<int>(step.Number());
    } else if (step.Take("end")) {
      // The first round is in the list already, so "repeat 3" appends two more. It is copied
      // first, because inserting may move the elements that it would be read from.
      const std::vector round(lines.begin() + static_cast<std::ptrdiff_t>(repetition), lines.end());
      for (; rounds > 1; --rounds) lines.insert(lines.end(), round.begin(), round.end());
    } else {
      lines.push_back(line);
    }
  }
  if (lines.empty()) throw WrongCall("there is no journey in " + file.string());
  return lines;
}

}  // namespace vorn
