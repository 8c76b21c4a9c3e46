// Plays the game from a script, without a window and as fast as it can.

#include <filesystem>
#include <fstream>

#include "command_line.h"
#include "driver/driver.h"

int main(int argc, char** argv) {
  CLI::App app("Plays the game and its gateway from a script, without a window.", "drive");
  std::string file;
  std::filesystem::path shots = ".";
  vorn::RigOptions options;
  app.add_option("FILE", file, "The script, or - for the standard input")->required();
  app.add_option("--shots", shots, "The folder for its pictures")->capture_default_str();
  app.add_option("--data", options.data, "The player's files; without it he is a new one");
  app.add_option("--seed", options.seed, "For all chance")->capture_default_str();
  app.footer(vorn::Driver::Help());
  return vorn::RunProgram("drive", app, argc, argv, [&] {
    std::ifstream script(file);
    if (file != "-" && !script) throw vorn::WrongCall("can't read " + file);
    if (std::filesystem::is_regular_file(file)) {  // a pipe gives its lines only once
      vorn::Driver::Check(script, file);
      script.clear();
      script.seekg(0);
    }
    vorn::Driver driver(options, shots, std::cout);
    return driver.Play(file == "-" ? std::cin : script, file) ? 0 : 1;
  });
}
