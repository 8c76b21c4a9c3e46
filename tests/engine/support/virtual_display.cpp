/*
 * Starts Xvfb as a child process, points DISPLAY at it, and lets a test see and handle the windows
 * there. The constructor waits until the server has reported its display number through a pipe.
 * Screenshots are read from the file in which the server keeps its screen, and input goes through
 * xdotool or, for closing, through a connection of its own.
 */
#include "engine/support/virtual_display.h"

#include <fmt/format.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <xcb/xcb.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <utility>

#include "system/files/folder.h"

namespace vorn {

VirtualDisplay::VirtualDisplay(int width, int height)
    : folder_(std::filesystem::temp_directory_path() / fmt::format("display-{}", ::getpid())) {
  std::filesystem::create_directories(folder_);
  int ends[2];
  if (::pipe(ends) != 0) throw std::runtime_error("No pipe.");
  // The server gets the number of the pipe's writing end, which it inherits, and picks a free
  // display itself.
  const std::string size = fmt::format("{}x{}x24", width, height), end = std::to_string(ends[1]);
  // The child asks to be ended with its parent. If Xvfb can't be run it leaves by _exit, which
  // skips the exit handlers copied from the parent.
  server_ = ::fork();
  if (server_ == 0) {
    ::prctl(PR_SET_PDEATHSIG, SIGTERM);
    ::execlp("Xvfb", "Xvfb", "-displayfd", end.c_str(), "-screen", "0", size.c_str(), "-fbdir",
             folder_.c_str(), "-nocursor", "-noreset", nullptr);
    ::_exit(1);
  }
  // It writes its number and a line end when it is ready.
  ::close(ends[1]);
  std::string display = ":";
  // "99" and a line end give ":99". If the child dies first, reading ends too, but only because
  // the parent has closed its own writing end.
  for (char digit; ::read(ends[0], &digit, 1) == 1 && digit != '\n';) display += digit;
  ::close(ends[0]);
  if (display == ":") throw std::runtime_error("Xvfb didn't start.");
  ::setenv("DISPLAY", display.c_str(), true);
  ::setenv("SDL_VIDEODRIVER", "x11", true);
}

VirtualDisplay::~VirtualDisplay() {
  // Before the folder goes, as the server has its screen file in there.
  End();
  std::filesystem::remove_all(folder_);
}

void VirtualDisplay::End() {
  // Already ended, perhaps by a call before the destructor. With 0, kill would signal the whole
  // process group of the test.
  if (server_ == 0) return;
  ::kill(server_, SIGTERM);
  ::waitpid(std::exchange(server_, 0), nullptr, 0);
}

// The server's memory is a file in the format of xwd: numbers, colours, then rows from the top.
Image VirtualDisplay::Screenshot() const {
  const std::string file = Folder(folder_).ReadRequired("Xvfb_screen0");
  // Numbers have four bytes, the highest first. Only the lower two are read, enough up to 65535:
  // the bytes 0 0 5 0 are 1280.
  const auto number = [&](int index) {
    return static_cast<uint8_t>(file[4 * index + 2]) << 8 |
           static_cast<uint8_t>(file[4 * index + 3]);
  };
  Image image(number(4), number(5), PixelFormat::kRgb);
  // Pixels follow the header and the colours of 12 bytes each: a header of 160 and 256 colours
  // would put them at 160 + 3072 = 3232.
  const int rowBytes = number(12), pixels = number(0) + number(19) * 12;
  for (int y = 0; y < image.height; ++y) {
    for (int x = 0; x < image.width; ++x) {
      // Row 0 of the image is the lowest and so the last in the file. A pixel takes four bytes, of
      // which the first three are reversed into red, green, blue. A file that is too short makes
      // at() throw.
      const char* blueGreenRed = &file.at(pixels + (image.height - 1 - y) * rowBytes + 4 * x);
      std::reverse_copy(blueGreenRed, blueGreenRed + 3, image.PixelBytes(x, y));
    }
  }
  return image;
}

void VirtualDisplay::Do(const std::string& title, const std::string& commands) const {
  const std::string search = "xdotool search --sync --onlyvisible --name " + title;
  // The command runs in the background, so the result only tells whether the shell could start it,
  // not whether the window was found.
  if (std::system(fmt::format("{} {} &", search, commands).c_str()) != 0) {
    throw std::runtime_error("No shell.");
  }
}

void VirtualDisplay::AskToClose(const std::string& title) const {
  xcb_client_message_event_t message{.response_type = XCB_CLIENT_MESSAGE, .format = 32};
  const std::unique_ptr<FILE, int (*)(FILE*)> search(
      ::popen(("xdotool search --name " + title).c_str(), "r"), ::pclose);
  // Unlike Do, this doesn't wait for the window, which must be there already. The first one found
  // is taken.
  if (std::fscanf(search.get(), "%u", &message.window) != 1) throw std::runtime_error("No window.");

  const std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> server(
      xcb_connect(nullptr, nullptr), xcb_disconnect);
  const auto atom = [&](std::string_view name) {
    const auto asked = xcb_intern_atom(server.get(), false, name.size(), name.data());
    const std::unique_ptr<xcb_intern_atom_reply_t, void (*)(void*)> reply(
        xcb_intern_atom_reply(server.get(), asked, nullptr), std::free);
    return reply->atom;
  };
  message.type = atom("WM_PROTOCOLS");
  message.data.data32[0] = atom("WM_DELETE_WINDOW");
  // With an empty event mask the server sends it to the client that created the window.
  const auto sent = xcb_send_event_checked(server.get(), false, message.window, 0,
                                           reinterpret_cast<const char*>(&message));
  std::free(xcb_request_check(server.get(), sent));  // waits until it has arrived
}

}  // namespace vorn

// Opening a window asks for the desktop's message bus, whose library never frees all it takes.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libdbus-1\n";
}
