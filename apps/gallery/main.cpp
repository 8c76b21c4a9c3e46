// Takes a picture of everything that the game shows.

#include <fstream>

#include "command_line.h"
#include "driver/driver.h"
#include "error_watch.h"
#include "gallery/contact_sheet.h"
#include "gallery/gallery.h"

namespace vorn {
namespace {

// The screens are shown as the journeys meet them.
bool PlayJourneys(const std::filesystem::path& journeys, const std::filesystem::path& out) {
  bool passed = true;
  for (const auto& file : std::filesystem::directory_iterator(journeys)) {
    if (file.path().extension() != ".journey") continue;
    std::ifstream script(file.path());
    passed &= Driver({}, out / file.path().stem(), std::cerr).Play(script, file.path().string());
  }
  WriteContactSheets(out);
  fmt::print("{}\n", out.string());
  return passed;
}

int WriteGallery(const std::filesystem::path& out, const std::vector<std::string>& only,
                 const std::filesystem::path& journeys) {
  const ErrorWatch& watch = ErrorWatch::Install();
  for (const std::string& name : only) {
    if (!Exhibit::All().contains(name)) throw WrongCall("there is no exhibit " + name);
  }
  for (const auto& [name, run] : Exhibit::All()) {
    if (!only.empty() && std::ranges::find(only, name) == only.end()) continue;
    Gallery gallery(Folder(out / name));
    run(gallery);
    WriteContactSheets(out / name);
    fmt::print("{}\n", (out / name).string());
  }
  if (only.empty() && !journeys.empty() && !PlayJourneys(journeys, out / "screens")) return 1;
  return watch.ExitStatus();
}

}  // namespace
}  // namespace vorn

int main(int argc, char** argv) {
  CLI::App app("Writes a picture of every widget, model and screen, and sheets of them.",
               "gallery");
  std::filesystem::path out, journeys;
  std::vector<std::string> only;
  app.add_option("DIR", out, "Where they go")->required();
  app.add_option("EXHIBIT", only, "Only these; each has a folder of its name");
  app.add_option("--journeys", journeys, "A folder of scripts, whose pictures are added");
  return vorn::RunProgram("gallery", app, argc, argv, [&] {
    return vorn::WriteGallery(std::filesystem::absolute(out).lexically_normal(), only, journeys);
  });
}
