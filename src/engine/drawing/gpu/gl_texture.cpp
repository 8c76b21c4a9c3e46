/*
 * Keeps what the GL has of a texture in step with it. All three Bind methods start with Update,
 * which does nothing unless isStale is set: then it uploads a picture's levels, or makes the frame
 * buffers of a target. A target with several samples is drawn into sampledFrame_, and Resolve
 * copies that to the texture before it is sampled or read. The flag unresolved_ links the two:
 * BindToDraw sets it and Resolve clears it, so a target that is sampled many times is copied once.
 */
#include "engine/drawing/gpu/gl_texture.h"

#include <algorithm>
#include <stdexcept>

namespace vorn {
namespace {

// Puts back the frame buffer that is drawn into, and the scissor, for work in the middle of a pass.
class AsideFromPass {
 public:
  AsideFromPass() {
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &frame_);
    // Both glClear and glBlitFramebuffer obey the scissor, and would otherwise reach only a part
    // of the target.
    glDisable(GL_SCISSOR_TEST);
  }
  ~AsideFromPass() {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame_);
    glEnable(GL_SCISSOR_TEST);
  }

 private:
  GLint frame_ = 0;
};

void RequireTarget(const Texture& texture) {
  if (!texture.Target()) throw std::logic_error("The texture is no target: " + texture.Name());
}

// The new frame stays bound, as the attachments that follow go to whatever is bound for drawing.
GLuint BindNewFrame() {
  GLuint frame = 0;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
  return frame;
}

// With 0 samples this is plain storage for one sample, so the same call serves both kinds of
// target.
GLuint AttachNewBuffer(GLenum attachment, GLenum format, int samples, const TargetFormat& size) {
  GLuint buffer = 0;
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.width, size.height);
  glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
  return buffer;
}

}  // namespace

GlTexture::~GlTexture() {
  if (!context) return;
  // The GL ignores the name 0, so a picture, which has no frames or buffers, needs no case of its
  // own.
  glDeleteTextures(1, &texture_);
  glDeleteFramebuffers(1, &frame_);
  glDeleteFramebuffers(1, &sampledFrame_);
  glDeleteRenderbuffers(2, buffers_);
}

void GlTexture::Update(const Texture& texture) {
  if (!std::exchange(isStale, false)) return;
  if (!texture_) glGenTextures(1, &texture_);
  glBindTexture(GL_TEXTURE_2D, texture_);
  if (!texture.Target()) return Upload(texture);
  // Made once only: storage from glTexStorage2D can't be specified again, so a target that is
  // marked stale later keeps its frames.
  if (!frame_) MakeTarget(*texture.Target());
}

// All levels are made here, and announced by the filter: then the driver makes room for them once,
// and a software one needn't draw them.
void GlTexture::Upload(const Texture& texture) {
  hasMipmaps_ = texture.filter == TextureFilter::kMipmaps;
  // The filter set below may differ from the one that BindToSample remembers, so it has to set
  // everything again.
  sampling_.reset();
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  hasMipmaps_ ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
  Image smaller;
  const Image* last = &texture.Pixels();
  const auto halve = [&] {
    smaller = last->Halved();
    last = &smaller;
  };
  if (texture.halved) halve();
  UploadLevel(*last, 0);
  // Goes on until both sides are 1, since the GL takes a mipmapped texture for incomplete if a
  // level is missing: 8 by 2 needs 4 by 1, 2 by 1 and 1 by 1 as well.
  for (int level = 1; hasMipmaps_ && (last->width > 1 || last->height > 1); ++level) {
    halve();
    UploadLevel(*last, level);
  }
  // This comes last, as level 0 may be read straight from these pixels.
  texture.ForgetPixels();
}

void GlTexture::UploadLevel(const Image& pixels, int level) {
  // The GL reads as many bytes as the size demands, and would run past the end of a shorter array.
  // The leading size_t{1} makes the whole product a size_t, so that it doesn't overflow an int.
  if (pixels.bytes.size() != size_t{1} * pixels.width * pixels.height * pixels.BytesPerPixel()) {
    throw std::logic_error("An image's bytes don't fit its size.");
  }
  const bool isAlpha = pixels.format == PixelFormat::kAlpha;
  const GLenum format = isAlpha ? GL_RED : pixels.format == PixelFormat::kRgb ? GL_RGB : GL_RGBA;
  glTexImage2D(GL_TEXTURE_2D, level, isAlpha ? GL_R8 : format, pixels.width, pixels.height, 0,
               format, GL_UNSIGNED_BYTE, pixels.bytes.data());
  // An alpha picture is kept in the red channel and reads as white with that alpha: a byte of 255
  // gives (1, 1, 1, 1), and 0 gives (1, 1, 1, 0). The others are set too, in case the texture had
  // another format before.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, isAlpha ? GL_ONE : GL_RED);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, isAlpha ? GL_ONE : GL_GREEN);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, isAlpha ? GL_ONE : GL_BLUE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, isAlpha ? GL_RED : GL_ALPHA);
}

void GlTexture::MakeTarget(const TargetFormat& format) {
  using enum TargetFormat::Holds;
  const AsideFromPass aside;
  const bool isShadows = format.holds == kShadows;
  glTexStorage2D(GL_TEXTURE_2D, 1, isShadows ? GL_DEPTH_COMPONENT16 : GL_RGBA8, format.width,
                 format.height);
  // A shadow sampler then gets the result of comparing depths, not the depth itself.
  if (isShadows) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  frame_ = BindNewFrame();
  glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER,
                         isShadows ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                         texture_, 0);

  GLint samples = 0;
  if (format.samples > 1 && !isShadows) {
    glGetIntegerv(GL_MAX_SAMPLES, &samples);
    // If 8 are asked for and the device can do 4, it gets 4.
    samples = std::min(samples, format.samples);
    sampledFrame_ = BindNewFrame();
    buffers_[0] = AttachNewBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, samples, format);
    // The clear below reaches only the sampled frame, so the texture needs a copy even if nothing
    // is ever drawn.
    unresolved_ = true;
  }
  // Goes to the frame that was bound last, which is the sampled one if there is one. Its sample
  // count must match that of the colour, or the frame is incomplete.
  if (format.holds == kColorAndDepth) {
    buffers_[1] = AttachNewBuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, samples, format);
  }
  if (glCheckFramebufferStatus(GL_DRAW_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
    throw std::runtime_error("The graphics device can't make such a target.");
  }
  glClearColor(0, 0, 0, 0);
  // A pass may have left depth writing off, and then glClear would leave the depth as it is.
  glDepthMask(GL_TRUE);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void GlTexture::Resolve(const Texture& target) {
  if (!std::exchange(unresolved_, false)) return;
  const AsideFromPass aside;
  const int width = target.Width(), height = target.Height();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, sampledFrame_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame_);
  // From a frame with several samples the GL copies only between equal rectangles of the same
  // format, so this can't scale.
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void GlTexture::BindToSample(const Texture& texture, bool repeats) {
  using enum TextureFilter;
  // A target has a single level, so mipmaps fall back to linear. This relies on the order of the
  // enum's values.
  const TextureFilter filter =
      texture.Target() ? std::min(texture.filter, kLinear) : texture.filter;
  // The filter was changed to mipmaps after an upload that made only level 0: upload again, with
  // all levels.
  isStale |= filter == kMipmaps && !hasMipmaps_;
  Update(texture);
  Resolve(texture);
  glBindTexture(GL_TEXTURE_2D, texture_);

  repeats |= texture.wrap == TextureWrap::kRepeat;
  // The GL keeps these parameters with the texture, so they are sent only when they change.
  if (sampling_ == std::pair(filter, repeats)) return;
  sampling_ = {filter, repeats};
  const GLint plain = filter == kNearest ? GL_NEAREST : GL_LINEAR;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, plain);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  filter == kMipmaps ? GL_LINEAR_MIPMAP_LINEAR : plain);
  for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
    glTexParameteri(GL_TEXTURE_2D, axis, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  }
}

void GlTexture::BindToDraw(const Texture& target) {
  RequireTarget(target);
  Update(target);
  // Set on binding, whether or not a draw follows.
  unresolved_ = sampledFrame_ != 0;
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, sampledFrame_ ? sampledFrame_ : frame_);
}

void GlTexture::BindToRead(const Texture& target) {
  RequireTarget(target);
  Update(target);
  Resolve(target);
  // Comes after Resolve, which leaves the sampled frame bound for reading.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_);
}

}  // namespace vorn
