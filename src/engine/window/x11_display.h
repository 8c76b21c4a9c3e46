// Whether the X server of a window is still there.
#pragma once

struct SDL_Window;

namespace vorn {

// Once it has gone, whoever speaks to it hangs or ends the program.
bool HasLostDisplay(SDL_Window* window);

}  // namespace vorn
