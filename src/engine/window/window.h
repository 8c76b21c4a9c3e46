// A resizable window for the current scene. While it is open the scene is drawn into it, the Screen
// has its size, and the Input hears its mouse, fingers and keys. It ends before the scene.
#pragma once

#include <stdexcept>
#include <string>

#include "engine/drawing/textures/image.h"
#include "engine/input/input.h"

struct SDL_Window;
union SDL_Event;

namespace vorn {

struct NoDisplay : std::runtime_error {
  NoDisplay() : runtime_error("can't open a window: there is no display") {}
};

class Window {
 public:
  // [points] of which a dense display has several pixels. Throws if there is no display or no GL.
  Window(const std::string& title, int width, int height);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  void SetIcon(const Image& picture);
  void FitToDisplay();  // smaller, if there is no room for it and its title bar

  // The main loop: frames at the scene's target rate until it is closed, also by a signal or
  // because its display is gone. While the window is minimised the scene is paused and has no
  // frames. It is shown with its first picture, and gone when this returns.
  void Run();
  void Close() { closed_ = true; }  // as the player can; the present frame is the last

 private:
  void TakeEvents();
  void Take(const SDL_Event& event);
  void TakePointer(const SDL_Event& event);
  void TakeWindowNews(int news);
  void TakeSize();

  SDL_Window* window_ = nullptr;
  Vector2 points_;  // its size
  Input::Clipboard ownClipboard_;
  bool writes_ = true;  // no key is held with which the others give orders
  bool closed_ = false;
};

}  // namespace vorn
