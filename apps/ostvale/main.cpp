// The game.

#include <sys/stat.h>

#include <charconv>

#include "command_line.h"
#include "ostvale/play.h"
#include "system/digest/md5.h"
#include "system/files/folder.h"
#include "system/memory/share_freed_memory.h"

namespace {

using namespace vorn;

// Splits at the last colon, so a host may hold colons itself: [::1]:7443 gives the host [::1] and
// the port 7443. The number must reach to the end of the text, so localhost:74x is refused, and so
// are an empty host and port 0.
void ReadServer(const std::string& server, PlayRequest& request) {
  const size_t colon = server.rfind(':');
  const char* const end = server.data() + server.size();
  const bool hasHost = colon != std::string::npos && colon > 0;
  // When a number doesn't fit, from_chars still moves past its digits but leaves the value alone.
  // Then this zero is what gets it refused below.
  request.port = 0;
  if (!hasHost || std::from_chars(server.data() + colon + 1, end, request.port).ptr != end ||
      request.port == 0) {
    throw WrongCall("--server takes HOST:PORT, such as localhost:7443");
  }
  request.host = server.substr(0, colon);
}

// A gateway knows only its own players, and whoever begins anew on it has no way back to the island
// that his files knew before. So there are others for each but the one in the data folder.
std::filesystem::path FilesFor(const PlayRequest& request) {
  const std::filesystem::path& trust = request.trust;
  if (trust.empty()) return request.data;
  const auto own = Folder(request.data).Read("gateway/certificate.pem");
  if (own == Folder(trust.parent_path()).Read(trust.filename().string())) return request.data;
  // The hash makes one plain folder name of a host and a path full of slashes. The port isn't in
  // it, so a gateway that moves to another port keeps its players' files. A copy of the
  // certificate at another path leads to another folder, but a link to it doesn't, since canonical
  // resolves links.
  return request.data / "servers" / Md5Hex(request.host + canonical(trust).string());
}

}  // namespace

int main(int argc, char** argv) {
  ::umask(077);  // what it writes is for its user alone
  vorn::ShareFreedMemory();
  CLI::App app(
      "Zarnites: Ostvale. It starts a stand-in for its servers, and ends that when its window is "
      "closed. Without a display it writes a picture of the home base into its data folder.",
      "ostvale");
  PlayRequest request;
  std::string server;
  app.add_option("--data", request.data, "The player's files; else ~/.local/share/ostvale")
      ->type_name("DIR");
  // Kept so that the end of main can tell a size that was asked for from the default. The range
  // holds for each of the two numbers.
  auto* size = app.add_option("--size", request.size, "Of the window, such as 1280x720")
                   ->delimiter('x')
                   ->check(CLI::Range(200, 8192).description(""))
                   ->type_name("WxH");
  app.add_flag("--offline", request.offline,
               "Plays with mocked communication, as a player of the device's own");
  auto* port = app.add_option("--port", request.port, "Of its gateway; 0: any that is free")
                   ->check(CLI::Range(0, 65534).description(""))
                   ->capture_default_str();
  auto* given =
      app.add_option("--server", server, "A gateway that runs already; downloads on the next port")
          ->type_name("HOST:PORT")
          ->excludes(port);
  app.add_option("--trust", request.trust, "Its certificate; else gateway/certificate.pem in DIR")
      ->check(CLI::ExistingFile.description(""))
      ->type_name("FILE")
      ->needs(given);
  app.add_option("--link", request.link, "Opens it as by ostvale://open?promoCode=OSTVALE")
      ->type_name("URL")
      ->check(
          [](const std::string& link) {
            // CLI11 takes an empty text as a pass and anything else as the error to show.
            return link.starts_with("ostvale://") ? "" : "it begins with ostvale://";
          },
          "");
  app.add_flag("--console", request.console,
               "For developers: the back-quote key shows a console with the log, and a menu that "
               "cheats");
  app.add_flag("--verbose", request.verbose, "Prints the whole log, not only its errors");

  return RunProgram("ostvale", app, argc, argv, [&] {
    request.data = request.data.empty() ? DefaultDataFolder() : absolute(request.data);
    // Made absolute before FilesFor, which takes the path apart: a bare cert.pem would have no
    // parent folder.
    if (!request.trust.empty()) request.trust = absolute(request.trust);
    if (*given) ReadServer(server, request);
    // Comes after ReadServer, since the folder's name depends on the host.
    request.data = FilesFor(request);
    request.fitsDisplay = !*size;
    return Play(request);
  });
}
