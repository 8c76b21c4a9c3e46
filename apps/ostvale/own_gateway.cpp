/*
 * Runs the gateway program as a child and learns from the first line it prints where it listens.
 * The constructor makes a pipe, forks with its write end as the child's standard output, and
 * blocks until that line or the end of the output comes. End stops the child and collects its
 * status, for the destructor as well as for a start that failed.
 */
#include "ostvale/own_gateway.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <cstdio>
#include <cstring>
#include <string>
#include <system_error>
#include <vector>

namespace vorn {
namespace {

[[noreturn]] void ThrowErrno(const char* what) {
  throw std::system_error(errno, std::generic_category(), what);
}

// The arguments point into the words of command, and are built before the fork, so that the child
// needn't allocate.
pid_t StartChild(const std::vector<std::string>& command, const FileDescriptor& output) {
  std::vector<char*> arguments;
  for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
  arguments.push_back(nullptr);

  const pid_t parent = ::getpid();
  const pid_t child = ::fork();
  if (child < 0) ThrowErrno("can't start the gateway");
  if (child > 0) return child;
  ::setsid();
  ::prctl(PR_SET_PDEATHSIG, SIGTERM);
  ::dup2(output.Get(), STDOUT_FILENO);
  // If the parent died before prctl took effect, no signal would ever come, so the child then
  // doesn't start the program.
  if (::getppid() == parent) ::execv(arguments[0], arguments.data());
  std::perror(arguments[0]);
  ::_exit(1);
}

std::string ReadLine(const FileDescriptor& input) {
  std::string line;
  for (char letter; ::read(input.Get(), &letter, 1) == 1 && letter != '\n';) line += letter;
  return line;
}

}  // namespace

OwnGateway::OwnGateway(const std::filesystem::path& data, uint16_t port, bool quiet) {
  int ends[2];
  if (::pipe2(ends, O_CLOEXEC) != 0) ThrowErrno("can't start the gateway");
  output_ = FileDescriptor(ends[0]);
  const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("gateway");
  std::vector<std::string> command{program, "--data", data, "--port", std::to_string(port)};
  if (quiet) command.emplace_back("--quiet");
  process_ = StartChild(command, FileDescriptor(ends[1]));

  // Its first line says where it is.
  char downloads[256];
  if (std::sscanf(ReadLine(output_).c_str(), "%*[^:]:%hu, with downloads from %255s",
                  &address_.port, downloads) != 2) {
    // The destructor doesn't run when a constructor throws, so the child is ended here.
    const int end = End();
    // It may just be ending by itself when the SIGTERM comes.
    if (!WIFSIGNALED(end) || WTERMSIG(end) == SIGTERM) throw GatewayDidNotStart();
    throw std::runtime_error(std::string("the gateway did not start: ") +
                             ::strsignal(WTERMSIG(end)));
  }
  address_.host = "localhost";
  address_.assetsRoot = downloads;
  address_.trustStore = data / "certificate.pem";
}

int OwnGateway::End() {
  int end = 0;
  ::kill(process_, SIGTERM);
  while (::waitpid(process_, &end, 0) < 0 && errno == EINTR) {
  }
  return end;
}

}  // namespace vorn
