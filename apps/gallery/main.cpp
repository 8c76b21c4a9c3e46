// Takes a picture of everything that the game shows.

#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <functional>
#include <sstream>
#include <thread>

#include <fmt/format.h>

#include "command_line.h"
#include "driver/driver.h"
#include "engine/templates/component_class.h"
#include "error_watch.h"
#include "gallery/contact_sheet.h"
#include "gallery/gallery.h"
#include "screens/shared/hud/base_hud_ui.h"
#include "ui/dialogs/qv_base_dialog.h"

namespace vorn {
namespace {

using Path = std::filesystem::path;

// Doubles as the mark of a folder that a gallery made: WriteGallery refuses to replace an existing
// folder without it.
constexpr char kScreensShown[] = "screens.txt";  // in each folder of pictures

// An empty set still writes a line break, which ShowAllScreens reads as an empty name.
void WriteScreensShown(const Path& folder, const std::set<std::string>& screens) {
  Folder(folder).Write(kScreensShown, fmt::format("{}\n", fmt::join(screens, "\n")));
}

// ---- Many games at once ----

struct Job {
  Path folder;                                  // its own, below that of the sheets
  std::function<bool(const Path& folder)> run;  // false if something is wrong

  std::string Name() const { return folder.filename().string(); }
};

// Each gets a process of its own, for there is one game to a process. False if any fails.
bool RunAll(const std::vector<Job>& jobs) {
  bool passed = true;
  // Holds the children not yet waited for, by process id. There are at most as many as hardware
  // threads, and at least one is allowed, since hardware_concurrency may return 0 when it can't
  // tell.
  std::map<pid_t, std::string> running;
  const auto wait = [&] {
    int status = 0;
    // Takes whichever child ends first. The status is 0 only for a normal exit with code 0, so a
    // child killed by a signal counts as failed too.
    const auto ended = running.extract(::wait(&status));
    if (status == 0) return;
    fmt::print(stderr, "{} failed\n", ended.mapped());
    passed = false;
  };
  // A child inherits what is still buffered and would print it a second time at its own flush.
  std::fflush(nullptr);
  for (const Job& job : jobs) {
    while (running.size() >= std::max(std::thread::hardware_concurrency(), 1u)) wait();
    const pid_t child = ::fork();
    if (child < 0) throw std::system_error(errno, std::generic_category(), "fork");
    if (child == 0) {
      // The old pictures go first, so none outlives the exhibit that made it. The empty list is
      // written at once, so that even a job that crashes leaves a folder that the next run may
      // replace.
      std::filesystem::remove_all(job.folder);
      WriteScreensShown(job.folder, {});
      const bool done = job.run(job.folder);
      WriteContactSheets(job.folder);
      std::fflush(nullptr);
      // Ends the child here, so that it neither goes on to start the remaining jobs nor runs the
      // destructors of globals copied from the parent. _Exit need not flush the buffers, hence the
      // flush before it.
      std::_Exit(done ? 0 : 1);
    }
    running[child] = job.Name();
  }
  while (!running.empty()) wait();
  return passed;
}

// ---- The screens, as the journeys meet them ----

bool PlayJourney(const Path& journey, const std::string& language, const Path& folder) {
  std::ifstream script(journey);
  // Collects what the driver says and prints it in one go, so that the reports of journeys running
  // side by side are less likely to mix.
  std::ostringstream said;
  RigOptions options;
  options.language = language;
  Driver driver(options, folder, said);
  driver.shotSizes = {{960, 720}, {1280, 720}, {1600, 720}};
  const bool passed = driver.Play(script, journey.string());
  std::cerr << said.str() << std::flush;
  WriteScreensShown(folder, driver.screensShown);
  return passed;
}

// All, unless it asks for one.
std::vector<std::string> LanguagesOf(const Path& journey) {
  constexpr std::string_view kChoice = "given language ";
  std::ifstream script(journey);
  for (std::string line; std::getline(script, line);) {
    // Only the first line that starts with this counts, and the rest of it is taken as it stands:
    // "given language de" gives just "de".
    if (line.starts_with(kChoice)) return {line.substr(kChoice.size())};
  }
  return {"en", "de"};
}

// Makes one job for each script and language. The folder's name is also what the command line
// selects by: squad.journey in German becomes squad-de. The lambda copies its values, because the
// loop's variables are gone by the time it runs.
void AddJourneys(const Path& journeys, const Path& out, std::vector<Job>& jobs) {
  for (const auto& entry : std::filesystem::directory_iterator(journeys)) {
    const Path& file = entry.path();
    if (file.extension() != ".journey") continue;
    for (const std::string& language : LanguagesOf(file)) {
      jobs.push_back({out / (file.stem().string() + "-" + language),
                      [=](const Path& folder) { return PlayJourney(file, language, folder); }});
    }
  }
}

// ---- Whether none is missing ----

std::set<std::string> AllScreens() {
  std::set<std::string> names;
  for (const ComponentClass* each : ComponentClass::All()) {
    // An object of each class has to be made, since dynamic_cast asks an object and not a class.
    // If none is made, the cast of null gives null and the class is passed over.
    const std::unique_ptr<Component> made = each->make();
    const Component* component = made.get();
    if (dynamic_cast<const QVBaseDialog*>(component) || dynamic_cast<const SceneHud*>(component)) {
      names.insert(made->ClassName());
    }
  }
  return names;
}

// A picture of one counts for its base classes too.
bool ShowAllScreens(const std::vector<Job>& jobs) {
  // Starts with all screens and strikes out those met. The jobs ran in other processes, so their
  // lists come back through the files, and names that match no class are skipped.
  std::set<std::string> missing = AllScreens();
  for (const Job& job : jobs) {
    std::ifstream shown(job.folder / kScreensShown);
    for (std::string name; std::getline(shown, name);) {
      const ComponentClass* screen = ComponentClass::Find(name);
      const std::unique_ptr<Component> made = screen ? screen->make() : nullptr;
      if (!made) continue;
      std::erase_if(missing, [&](const std::string& each) {
        return ComponentClass::Find(each)->includes(*made);
      });
    }
  }
  for (const std::string& name : missing) {
    fmt::print(stderr, "No journey or exhibit has a picture of {}\n", name);
  }
  return missing.empty();
}

// ---- All of it ----

bool RunExhibit(const Exhibit::Run& run, const Path& folder) {
  // Installed before the gallery is built, so that errors during its start count as well. Flaws
  // that Shot logs as errors therefore fail the exhibit.
  const ErrorWatch& watch = ErrorWatch::Install();
  Gallery gallery{Folder(folder)};
  run(gallery);
  WriteScreensShown(folder, gallery.screensShown);
  return watch.ExitStatus() == 0;
}

int WriteGallery(const Path& out, const std::vector<std::string>& only, const Path& journeys) {
  std::vector<Job> jobs;
  if (!journeys.empty()) AddJourneys(journeys, out / "screens", jobs);
  for (const auto& [name, run] : Exhibit::All()) {
    // The function is captured by reference, which holds because the map in Exhibit::All is static
    // and outlives the jobs.
    jobs.push_back(
        {out / name, [&run = run](const Path& folder) { return RunExhibit(run, folder); }});
  }
  // An unknown name stops the program before any folder is touched. It is compared with the
  // journeys' names too, so squad-de is known only if the journeys were given.
  for (const std::string& name : only) {
    if (std::ranges::find(jobs, name, &Job::Name) != jobs.end()) continue;
    throw WrongCall("there is no exhibit " + name);
  }
  const auto isWanted = [&](const Job& job) {
    return only.empty() || std::ranges::find(only, job.Name()) != only.end();
  };
  std::erase_if(jobs, std::not_fn(isWanted));
  // All folders are checked before the first job starts, because each job begins by removing its
  // folder whole.
  for (const Job& job : jobs) {
    // Somebody may keep portraits of his own among his pictures.
    if (!exists(job.folder) || exists(job.folder / kScreensShown)) continue;
    throw WrongCall(job.folder.string() + " is no earlier gallery's, and would be replaced");
  }
  std::filesystem::create_directories(out);
  if (::access(out.c_str(), W_OK) != 0) {
    throw std::system_error(errno, std::generic_category(), out.string());
  }
  bool passed = RunAll(jobs);
  // Only a full run with journeys can be expected to show every screen. The function is called
  // even if a job has failed, since &= doesn't cut short, so the missing screens are still
  // printed.
  if (only.empty() && !journeys.empty()) passed &= ShowAllScreens(jobs);
  fmt::print("{}\n", out.string());
  return passed ? 0 : 1;
}

}  // namespace
}  // namespace vorn

int main(int argc, char** argv) {
  CLI::App app("Writes a picture of every widget, model and screen, and sheets of them.",
               "gallery");
  std::filesystem::path out, journeys;
  std::vector<std::string> only;
  app.add_option("DIR", out, "Where they go")->required();
  app.add_option("EXHIBIT", only, "Only these, or journeys by name and language: squad-de");
  app.add_option("--journeys", journeys, "A folder of scripts, whose pictures are added");
  // Captured by reference, because the options have no values yet; they get them when the
  // arguments are parsed.
  return vorn::RunProgram("gallery", app, argc, argv, [&] {
    return vorn::WriteGallery(std::filesystem::absolute(out).lexically_normal(), only, journeys);
  });
}
