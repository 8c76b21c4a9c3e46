#include "engine/window/x11_display.h"

#include <poll.h>

// Its macros spoil whatever follows, also what is compiled in the same batch.
#include <SDL2/SDL_syswm.h>

namespace vorn {

bool HasLostDisplay(SDL_Window* window) {
  SDL_SysWMinfo system;
  SDL_VERSION(&system.version);
  if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11) return false;
  pollfd connection{.fd = ConnectionNumber(system.info.x11.display), .events = 0, .revents = 0};
  return ::poll(&connection, 1, 0) > 0 && (connection.revents & (POLLHUP | POLLERR)) != 0;
}

}  // namespace vorn
