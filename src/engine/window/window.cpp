#include "engine/window/window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <utility>

#include "engine/drawing/drawing.h"
#include "engine/drawing/gpu/gl_gpu.h"
#include "engine/drawing/screen.h"
#include "engine/scene/scene.h"
#include "engine/window/frame_pacer.h"
#include "engine/window/x11_display.h"

namespace vorn {
namespace {

// Owns the window too, which must outlast its context.
class WindowContext : public GlContext {
 public:
  WindowContext(const std::string& title, int width, int height) {
    // The Input takes the mouse for a finger by itself.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // as off screen
    // A game may be left open for hours, and is never watched for as long as a screen stays lit.
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    const char* const display = std::getenv("WAYLAND_DISPLAY") ?: std::getenv("DISPLAY");
    if (!display) throw NoDisplay();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail(SDL_GetError());
    // SDL asks the window to close at a SIGTERM. So does a terminal that is closed, unless the
    // program was started to outlive it.
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) {
      std::signal(SIGHUP, SIG_IGN);
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // it is only handed finished pictures
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) {
      SDL_GL_SetAttribute(channel, 8);
    }
    // SDL falls back on a window that nobody can see or close.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
      Fail(std::string("can't reach the display ") + display);
    }
    window = SDL_CreateWindow(
        title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
    if (!window) Fail(SDL_GetError());
    context_ = SDL_GL_CreateContext(window);
    if (!context_) {
      Fail(std::string("the graphics driver must offer OpenGL ES 3 (") + SDL_GetError() + ")");
    }
    SDL_GL_SetSwapInterval(1);
  }
  ~WindowContext() override { Release(); }

  bool HasWindow() const override { return true; }
  std::pair<int, int> WindowPixels() const override {
    std::pair<int, int> size;
    SDL_GL_GetDrawableSize(window, &size.first, &size.second);
    return size;
  }
  void SwapBuffers() override {
    if (HasLostDisplay(window)) return;
    if (!std::exchange(shown_, true)) SDL_ShowWindow(window);  // it is never seen empty
    SDL_GL_SwapWindow(window);
  }

  SDL_Window* window = nullptr;

 private:
  [[noreturn]] void Fail(const std::string& why) {
    Release();
    throw std::runtime_error("can't open a window: " + why);
  }
  void Release() {
    if (window && HasLostDisplay(window)) return;  // there is nothing to give back
    if (context_) SDL_GL_DeleteContext(context_);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  SDL_GLContext context_ = nullptr;
  bool shown_ = false;
};

constexpr Vector2 kOutside{-1, -1};
constexpr uint32_t kMsBetweenLooks = 50;  // for events, while the game is paused

// What a key does, whatever its layout writes: "A" also where it types a Cyrillic letter, and "Home"
// on a number pad that isn't locked to numbers.
std::string NameOf(const SDL_Keysym& key) {
  constexpr SDL_Keycode kLastAscii = 127;
  if (!(key.mod & KMOD_NUM)) {
    switch (key.sym) {
      case SDLK_KP_0:
        return "Insert";
      case SDLK_KP_1:
        return "End";
      case SDLK_KP_2:
        return "Down";
      case SDLK_KP_3:
        return "PageDown";
      case SDLK_KP_4:
        return "Left";
      case SDLK_KP_6:
        return "Right";
      case SDLK_KP_7:
        return "Home";
      case SDLK_KP_8:
        return "Up";
      case SDLK_KP_9:
        return "PageUp";
      case SDLK_KP_PERIOD:
        return "Delete";
    }
  }
  const bool isForeignLetter = key.sym > kLastAscii && !(key.sym & SDLK_SCANCODE_MASK);
  return isForeignLetter ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

// With these a key gives an order and writes nothing. The right Alt writes further characters.
bool GivesOrder(uint16_t modifiers) {
  return modifiers & (KMOD_CTRL | KMOD_LALT) && !(modifiers & (KMOD_RALT | KMOD_MODE));
}

Input::Clipboard SystemClipboard() {
  return {[] {
            const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
            return std::string(text ? text.get() : "");
          },
          [](const std::string& text) { SDL_SetClipboardText(text.c_str()); }};
}

}  // namespace

Window::Window(const std::string& title, int width, int height) {
  Service<Drawing>().Stop();
  auto context = std::make_unique<WindowContext>(title, width, height);
  window_ = context->window;
  Service<Drawing>().Start(MakeGlGpu(std::move(context)));
  ownClipboard_ = std::exchange(Service<Input>().clipboard, SystemClipboard());
  TakeSize();
}

Window::~Window() {
  Service<Input>().clipboard = std::move(ownClipboard_);
  Service<Drawing>().Stop();
}

void Window::SetIcon(const Image& picture) {
  const Image upward = picture.As(PixelFormat::kRgba);
  Image rows = upward;
  const int rowBytes = rows.width * rows.BytesPerPixel();
  for (int y = 0; y < rows.height; ++y) {  // SDL's go from the top
    std::copy_n(upward.PixelBytes(0, rows.height - 1 - y), rowBytes, rows.PixelBytes(0, y));
  }
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormatFrom(rows.bytes.data(), rows.width, rows.height, 32, rowBytes,
                                         SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  if (surface) SDL_SetWindowIcon(window_, surface.get());
}

void Window::FitToDisplay() {
  constexpr int kTitleBar = 40;
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window_), &room) != 0) return;
  SDL_SetWindowSize(window_, std::min(static_cast<int>(points_.x), room.w),
                    std::min(static_cast<int>(points_.y), room.h - kTitleBar));
  SDL_SetWindowPosition(window_, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
  TakeSize();
}

void Window::Run() {
  Scene& scene = Scene::Current();
  FramePacer pacer;
  for (TakeEvents(); !closed_; TakeEvents()) {
    if (scene.IsPaused()) {
      // Waiting for an event would send one to the window by another connection. If the window were
      // closed before that arrived, the X server's complaint would end the program.
      SDL_Delay(kMsBetweenLooks);
    } else {
      pacer.RunFrame(scene);
    }
  }
  if (!HasLostDisplay(window_)) SDL_HideWindow(window_);
}

void Window::TakeEvents() {
  if (HasLostDisplay(window_)) return Close();
  for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
}

void Window::Take(const SDL_Event& event) {
  Input& input = Service<Input>();
  switch (event.type) {
    case SDL_QUIT:
      return Close();
    case SDL_WINDOWEVENT:
      return TakeWindowNews(event.window.event);
    case SDL_KEYDOWN:
      writes_ = !GivesOrder(event.key.keysym.mod);
      return input.PressKey(NameOf(event.key.keysym));
    case SDL_KEYUP:
      // An input method that Control has called takes the next keys for itself.
      writes_ = !GivesOrder(event.key.keysym.mod);
      return input.ReleaseKey(NameOf(event.key.keysym));
    case SDL_TEXTEDITING:
      return input.Compose(event.edit.text);
    case SDL_TEXTINPUT:
      input.Compose("");
      if (writes_) input.Type(event.text.text);
      return;
    case SDL_MOUSEWHEEL:
      return input.TurnWheel(event.wheel.preciseY);
    default:
      return TakePointer(event);
  }
}

void Window::TakePointer(const SDL_Event& event) {
  Input& input = Service<Input>();
  const Vector2 pixels = Service<Screen>().Size();
  // SDL counts from the top: fingers in shares of the window, the mouse in whole points.
  const auto finger = [&](float x, float y) { return Vector2{x * pixels.x, (1 - y) * pixels.y}; };
  const auto mouse = [&](int x, int y) {
    return finger((x + 0.5f) / points_.x, (y + 0.5f) / points_.y);
  };
  const auto fingerId = [&] { return static_cast<int32_t>(event.tfinger.fingerId & INT32_MAX); };
  switch (event.type) {
    case SDL_MOUSEMOTION:
      return input.Move(mouse(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT)
        input.Press(mouse(event.button.x, event.button.y));
      return;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT)
        input.Release(mouse(event.button.x, event.button.y));
      return;
    case SDL_FINGERMOTION:
      return input.Move(finger(event.tfinger.x, event.tfinger.y), fingerId());
    case SDL_FINGERDOWN:
      return input.Press(finger(event.tfinger.x, event.tfinger.y), fingerId());
    case SDL_FINGERUP:
      return input.Release(finger(event.tfinger.x, event.tfinger.y), fingerId());
  }
}

void Window::TakeWindowNews(int news) {
  switch (news) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return TakeSize();
    case SDL_WINDOWEVENT_MINIMIZED:
      return Scene::Current().SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
      return Scene::Current().SetPaused(false);
    case SDL_WINDOWEVENT_EXPOSED:
      return Service<Drawing>().Redraw();
    case SDL_WINDOWEVENT_LEAVE:  // nothing is under the pointer any more
      if (!Service<Input>().PointerHeld()) Service<Input>().Move(kOutside);
      return;
  }
}

void Window::TakeSize() {
  int width = 0, height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  points_ = {static_cast<float>(std::max(width, 1)), static_cast<float>(std::max(height, 1))};
  SDL_GL_GetDrawableSize(window_, &width, &height);
  Screen& screen = Service<Screen>();
  float dpi = 0;
  SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window_), nullptr, &dpi, nullptr);
  screen.inches = dpi > 0 ? std::optional(Vector2{width / dpi, height / dpi}) : std::nullopt;
  screen.Resize(width, height);
}

}  // namespace vorn
