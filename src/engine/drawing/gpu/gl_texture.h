// A Texture in the GL: its pixels, or the frame buffers of a target.
#pragma once

#include <optional>
#include <utility>

#include "engine/drawing/gpu/gl.h"
#include "engine/drawing/textures/texture.h"

namespace vorn {

class GlTexture : public GlCopy {
 public:
  ~GlTexture() override;

  // To the active unit.
  void BindToSample(const Texture& texture, bool repeats);
  // These throw for a texture that is no target.
  void BindToDraw(const Texture& target);
  void BindToRead(const Texture& target);

 private:
  void Update(const Texture& texture);
  void Upload(const Texture& texture);
  void UploadLevel(const Image& pixels, int level);
  void MakeTarget(const TargetFormat& format);
  void Resolve(const Texture& target);

  GLuint texture_ = 0;
  GLuint frame_ = 0;         // round that texture
  GLuint sampledFrame_ = 0;  // what is drawn into if it has several samples
  GLuint buffers_[2]{};      // colour and depth, where they are no texture
  bool unresolved_ = false;
  bool hasMipmaps_ = false;
  std::optional<std::pair<TextureFilter, bool>> sampling_;
};

}  // namespace vorn
