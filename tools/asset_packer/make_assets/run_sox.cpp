/*
 * Starts an external program, waits for it to end and turns a failure into a Mistake with the
 * program's own words. Run reports the ending without judging it; RunProgram and RunSox decide
 * what counts as success and leave the throwing to Demand.
 */
#include "asset_packer/make_assets/run_sox.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <system_error>

#include "engine/templates/element.h"
#include "foundation/text/split.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

struct Ending {
  bool succeeded;
  std::string said;
};

Ending Run(const std::vector<std::string>& command, const Folder& scratch) {
  // These pointers lead into the strings of `command`, which must stay unchanged until the program
  // has started.
  std::vector<const char*> argv;
  for (const std::string& word : command) argv.push_back(word.c_str());
  argv.push_back(nullptr);

  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  // Error output goes to a file, not a pipe, which could fill up and block the program while we
  // wait for it. O_TRUNC drops the words of the previous run.
  posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, scratch.PathOf("said").c_str(),
                                   O_WRONLY | O_CREAT | O_TRUNC, 0600);
  pid_t process = 0;
  const int error = posix_spawnp(&process, argv[0], &actions, nullptr,
                                 const_cast<char* const*>(argv.data()), environ);
  posix_spawn_file_actions_destroy(&actions);
  // posix_spawnp returns its error and needn't set errno.
  if (error != 0) throw std::system_error(error, std::generic_category(), command[0]);

  int status = 0;
  ::waitpid(process, &status, 0);
  return {status == 0, std::string(Trim(scratch.ReadRequired("said")))};
}

void Demand(bool holds, const std::string& program, const std::string& said) {
  if (!holds) throw Mistake(said.empty() ? program + " has failed" : said);
}

}  // namespace

void RunProgram(const std::vector<std::string>& command, const Folder& scratch) {
  const Ending ending = Run(command, scratch);
  Demand(ending.succeeded, command[0], ending.said);
}

// It draws the same noise each time. Of clipping it only warns.
void RunSox(const std::vector<std::string>& arguments, const Folder& scratch) {
  std::vector<std::string> command = {"sox", "-R", "-D"};
  command.insert(command.end(), arguments.begin(), arguments.end());
  const Ending ending = Run(command, scratch);
  // SoX may end well and still have clipped, so its text is searched too.
  Demand(ending.succeeded && ending.said.find("clipped") == std::string::npos, "sox", ending.said);
}

}  // namespace vorn
