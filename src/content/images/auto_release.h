// Holders: each shows a texture on the widget or renderer of its object, and keeps the reference to
// it for just so long. Once something else is shown there, it destroys itself.
#pragma once

#include <memory>

#include "content/loading/retained.h"
#include "engine/scene/component.h"
#include "engine/widgets/sprites/atlas.h"

namespace vorn {

class Sprite;

class BaseAutoRelease : public Component {
 public:
  void Set(Retained texture);  // releases the one before
  Texture* Held() const { return held_.Get(); }
  Retained Share() const { return held_.Share(); }

 protected:
  void OnFrame() override;

 private:
  virtual void SetOnContainer(Texture& texture) = 0;
  virtual bool ShouldDestroy() const = 0;  // never without a container

  Retained held_;
};

// For a Renderer: the main texture of its own material. Nobody hands it one yet.
class AutoReleaseTexture : public BaseAutoRelease {
  void SetOnContainer(Texture& texture) override;
  bool ShouldDestroy() const override;
};

// For a Picture.
class AutoReleaseUITexture : public BaseAutoRelease {
  void SetOnContainer(Texture& texture) override;
  bool ShouldDestroy() const override;
};

// For a Sprite, which it also hides while a texture is on its way.
class AutoReleaseTextureSprite : public BaseAutoRelease {
 public:
  void StartLoading();
  void FinishLoading(Retained texture, bool wasInstant);  // otherwise a hidden sprite fades in
  void StopLoading();                                     // no texture will come
  bool IsOnItsWay() const { return shown_ != Shown::kFully; }

 private:
  enum class Shown { kFully, kNotYet, kFadingIn };

  void OnFrame() override;
  void OnDestroyed() override { ShowFully(); }
  void SetOnContainer(Texture& texture) override;
  bool ShouldDestroy() const override;

  Sprite* GetSprite() const;
  void ShowFully();

  std::unique_ptr<Atlas> atlas_;
  Shown shown_ = Shown::kFully;
};

}  // namespace vorn
