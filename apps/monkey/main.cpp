// Plays at random until something breaks.
#include <fstream>

#include "command_line.h"
#include "monkey/journeys.h"
#include "monkey/monkey.h"

int main(int argc, char** argv) {
  CLI::App app("Plays the game at random, on real controls and with a server that has its faults.",
               "monkey");
  uint32_t seed = 1;
  int steps = 1000;
  // Unset means a complete config; any seed, 0 included, asks for holes.
  std::optional<uint32_t> holes;
  std::filesystem::path folder = ".", journeys;
  app.add_option("--seed", seed, "The same one plays the same game")->capture_default_str();
  app.add_option("--steps", steps, "How many")
      ->check(CLI::Range(1, 1'000'000))
      ->capture_default_str();
  app.add_option("--journeys", journeys,
                 "It begins in the midst of this one, or of one in this folder")
      ->required()
      ->take_last();
  app.add_option("--holes", holes, "The seed of a game config that lacks things");
  int interruptions = 0;
  // The flag counts: absent it is 0, bare it is 1, and --interrupt=3 makes it 3.
  app.add_flag("--interrupt", interruptions,
               "It plays that journey whole, and something happens in the midst of it; or as often "
               "as --interrupt=N says");
  bool notesFlaws = false;
  app.add_flag("--flaws", notesFlaws,
               "It fails also on texts that are cut or lie over one another");
  app.add_option("--out", folder, "Where a failure leaves its script and its picture")
      ->capture_default_str();
  app.footer(
      "It fails on a crash, an error in the log, a screen with no way out, a curtain that\n"
      "stays, a player who isn't the gateway's, a price that he hasn't read, a gain that doesn't\n"
      "come, and what he has lost or has twice when he comes back. Then `./run drive` plays its\n"
      "script.");
  return vorn::RunProgram("monkey", app, argc, argv, [&] {
    // Chosen and read before anything is created, so a wrong path leaves no folder or script
    // behind.
    const std::filesystem::path journey = vorn::ChooseJourney(journeys, seed);
    const std::vector<std::string> lines = vorn::ReadJourney(journey);
    std::filesystem::create_directories(folder);
    const std::filesystem::path file = folder / fmt::format("monkey-{}.journey", seed);
    std::ofstream script(file);
    if (!script) throw vorn::WrongCall("can't write " + file.string());
    // The journey's name goes into the script as a comment, since the file itself is named after
    // the seed alone.
    script << "# From " << journey.filename().string() << std::endl;
    fmt::print("If it breaks, the script is {}\n", file.string());
    std::fflush(stdout);  // a crash leaves nothing else to tell

    vorn::Driver driver({}, folder, std::cout);
    // The monkey writes to the script as it plays, so the stream is declared before it and
    // outlives it.
    vorn::Monkey monkey(driver, seed, holes, script);
    monkey.notesFlaws = notesFlaws;
    // With interruptions the length follows from the journey, and --steps plays no part.
    const bool survived = interruptions > 0 ? monkey.PlayInterrupted(lines, interruptions)
                                            : monkey.Play(lines, steps);
    // Only a game that went well removes its script. A crash or an exception never gets here, so
    // the script stays as well, and a failure gives exit status 1.
    if (survived) std::filesystem::remove(file);
    return survived ? 0 : 1;
  });
}
