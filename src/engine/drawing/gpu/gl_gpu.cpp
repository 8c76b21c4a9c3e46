/*
 * Carries out the Gpu's passes and draws with OpenGL ES 3. Begin binds and clears a target and
 * keeps its viewport, which the draws after it rely on. Each Draw picks the program for the call's
 * keywords and filter, fills its uniforms from the property lists, sets the state that the shader
 * asks for and leaves the rest to the mesh's copy. Shaders, textures and meshes get their GL
 * copies at first use, tied to this object as their context.
 */
#include "engine/drawing/gpu/gl_gpu.h"

#include <malloc.h>
#include <sys/mman.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <string_view>

#include "engine/drawing/gpu/gl_mesh.h"
#include "engine/drawing/gpu/gl_shader.h"
#include "engine/drawing/gpu/gl_texture.h"
#include "engine/drawing/meshes/mesh.h"

namespace vorn {
namespace {

void SetSwitch(GLenum capability, bool on) {
  on ? glEnable(capability) : glDisable(capability);
}

// The pixels whose middles lie within it.
void SetBox(decltype(&glViewport) set, const Rect& rect) {
  // The intersection of boxes that don't meet may have a negative size, which the GL refuses.
  if (rect.IsEmpty()) return set(0, 0, 0, 0);
  // Rounds the edges, not the size, so that neighbours meet without a gap. From 0.4 to 10.6
  // becomes 0 to 11, and a box that starts at 10.6 starts at 11.
  const auto whole = [](float edge) { return static_cast<GLint>(std::lround(edge)); };
  set(whole(rect.x), whole(rect.y), whole(rect.Max().x) - whole(rect.x),
      whole(rect.Max().y) - whole(rect.y));
}

// A target's alpha tells how much of it is covered, and its colours are multiplied by that.
void SetBlend(Shader::Blend blend) {
  SetSwitch(GL_BLEND, blend != Shader::Blend::kNone);
  switch (blend) {
    case Shader::Blend::kNone:
      return;
    case Shader::Blend::kAlpha:
      // Alpha has factors of its own so that coverage adds up: 0.5 over 0.5 gives 0.5 + 0.5 * (1 -
      // 0.5) = 0.75. With the colours' factors it would stay at 0.5.
      return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                                 GL_ONE_MINUS_SRC_ALPHA);
    case Shader::Blend::kPremultiplied:
      return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    case Shader::Blend::kAdd:
      // Adds light but no coverage: the target's alpha stays as it is, as it does for kMultiply.
      return glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    case Shader::Blend::kMultiply:
      return glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
  }
}

// Knows Mesa's software renderers by name. Needs a current context, without which there is no name
// to read.
bool RendererIsSoftware() {
  const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return name.starts_with("llvmpipe") || name.starts_with("softpipe");
}

// For the heap to grow into. The first screens' pictures fill them at once, and the system gives a
// large page in the time of a few small ones.
void TakeLargePages() {
  // 14 pages of 2 MB make 28 MB, which must stay below the thresholds that are set when this is
  // called.
  constexpr size_t kPage = 2 << 20, kSize = 14 * kPage;
  void* room = std::aligned_alloc(kPage, kSize);
  ::madvise(room, kSize, MADV_HUGEPAGE);
  std::free(room);
}

// A software renderer takes and frees megabytes in each frame, a few at a time. If the heap handed
// them back to the system each time, that would take longer than the drawing. A large picture that
// was decoded goes back.
void KeepFreedMemory() {
  ::mallopt(M_TRIM_THRESHOLD, 32 << 20);
  ::mallopt(M_MMAP_THRESHOLD, 32 << 20);
  // Has to run while both thresholds are 32 MB: its block then comes from the heap and stays there
  // when freed. Only afterwards is the second lowered, so that blocks from 12 MB on get a mapping
  // of their own.
  TakeLargePages();
  ::mallopt(M_MMAP_THRESHOLD, 12 << 20);
}

// Bit i stands for the shader's keyword i, and one list that has it is enough. With the first and
// third on, the result is 5. There is room for 32 keywords.
uint32_t KeywordsOf(const Gpu::Call& call) {
  uint32_t bits = 0;
  for (size_t i = 0; i < call.shader->keywords.size(); ++i) {
    for (const Properties* properties : call.properties) {
      if (properties && properties->HasKeyword(call.shader->keywords[i])) bits |= 1u << i;
    }
  }
  return bits;
}

// The first list that has the name with this type wins, then the shader's default, then T(). A
// value of another type is passed over as if it weren't there.
template <class T>
T PropertyOf(const Gpu::Call& call, PropertyName name) {
  for (const Properties* properties : call.properties) {
    if (const T* value = std::get_if<T>(properties ? properties->Find(name) : nullptr)) {
      return *value;
    }
  }
  const T* value = std::get_if<T>(call.shader->defaults.Find(name));
  return value ? *value : T();
}

std::optional<TextureFilter> FilterOf(const Gpu::Call& call) {
  const Texture* picture = PropertyOf<Handle<const Texture>>(call, kMainTexture);
  return picture ? std::optional(picture->filter) : std::nullopt;
}

class GlGpu final : public Gpu, public Tracked {
 public:
  explicit GlGpu(std::unique_ptr<GlContext> context) : context_(std::move(context)) {
    white_.EditPixels().Set(0, 0, kWhite);
    // Rows are packed without gaps. With the GL's usual 4, a row of three RGB pixels would be read
    // as 12 bytes instead of 9.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glDisable(GL_DITHER);
    glEnable(GL_SCISSOR_TEST);
    // Lets a fragment at the farthest depth, 1, pass over a buffer that was cleared to 1.
    glDepthFunc(GL_LEQUAL);
    glPolygonOffset(2, 2);  // keeps a face out of its own shadow
    if (isSoftware_) KeepFreedMemory();
  }

  bool IsSoftware() const override { return isSoftware_; }

  Facts Describe() const override {
    const auto text = [](GLenum fact) { return reinterpret_cast<const char*>(glGetString(fact)); };
    Facts facts{text(GL_VERSION), text(GL_SHADING_LANGUAGE_VERSION), text(GL_RENDERER),
                text(GL_VENDOR)};
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &facts.maxTextureSize);
    return facts;
  }

  void WarmUp(const Shader& shader) override {
    GlCopyOf<GlShader>(shader, *this).ProgramFor(shader, /*keywords=*/0, std::nullopt);
  }

  void Begin(const Pass& pass) override {
    GlCopyOf<GlTexture>(*pass.target, *this).BindToDraw(*pass.target);
    viewport_ = pass.viewport;
    SetBox(glViewport, viewport_);
    // glClear heeds the scissor but not the viewport. Without this it would clear the target
    // beyond the viewport too.
    SetBox(glScissor, viewport_);
    SetSwitch(GL_POLYGON_OFFSET_FILL,
              pass.target->Target()->holds == TargetFormat::Holds::kShadows);
    const auto [r, g, b, a] = pass.clearColor.value_or(Color());
    glClearColor(r, g, b, a);
    // The last Draw may have switched depth writes off, and glClear would then leave the depth as
    // it was.
    glDepthMask(GL_TRUE);
    glClear((pass.clearColor ? GL_COLOR_BUFFER_BIT : 0) |
            (pass.clearDepth ? GL_DEPTH_BUFFER_BIT : 0));
  }

  void Draw(const Call& call) override {
    const Shader& shader = *call.shader;
    const GlProgram& program =
        GlCopyOf<GlShader>(shader, *this).ProgramFor(shader, KeywordsOf(call), FilterOf(call));
    // A shader that failed to compile has the name 0, and its draws are left out.
    if (!program.name) return;
    glUseProgram(program.name);
    int unit = 0;
    for (const GlProgram::Uniform& uniform : program.uniforms) SetUniform(call, uniform, unit);

    SetBlend(shader.blend);
    SetSwitch(GL_DEPTH_TEST, shader.depth != Shader::Depth::kOff);
    glDepthMask(shader.depth == Shader::Depth::kWrite);
    SetSwitch(GL_CULL_FACE, shader.cull == Shader::Cull::kBack);
    // A mirrored pose turns clockwise triangles the other way round, and culling would remove the
    // wrong side.
    glFrontFace(call.mirrored ? GL_CCW : GL_CW);
    // A clip can't reach beyond the viewport. Without one the box is set as well, since the call
    // before may have narrowed it.
    SetBox(glScissor, call.clip ? Intersection(*call.clip, viewport_) : viewport_);
    GlCopyOf<GlMesh>(*call.mesh, *this).Draw(*call.mesh, call.part, call.instances);
  }

  Image Read(const Texture& target) override {
    GlCopyOf<GlTexture>(target, *this).BindToRead(target);
    Image image(target.Width(), target.Height());
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.bytes.data());
    return image;
  }

  void Show(const Texture& target) override {
    // With nothing to swap, the flush sends the commands on their way.
    if (!context_->HasWindow()) return glFlush();
    const int width = target.Width(), height = target.Height();
    GlCopyOf<GlTexture>(target, *this).BindToRead(target);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const auto [windowWidth, windowHeight] = context_->WindowPixels();
    // Blits are cut by the scissor too, and it still has the box of the last draw.
    glScissor(0, 0, windowWidth, windowHeight);
    glBlitFramebuffer(0, 0, width, height, 0, 0, windowWidth, windowHeight, GL_COLOR_BUFFER_BIT,
                      height == windowHeight ? GL_NEAREST : GL_LINEAR);
    context_->SwapBuffers();
  }

 private:
  void SetUniform(const Call& call, const GlProgram::Uniform& uniform, int& unit) {
    const auto& [name, location, type] = uniform;
    if (type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW) {
      const Texture* given = PropertyOf<Handle<const Texture>>(call, name);
      // White leaves a colour that is multiplied by it unchanged, so a shader works without the
      // texture.
      const Texture& texture = given ? *given : white_;
      glActiveTexture(GL_TEXTURE0 + unit);
      GlCopyOf<GlTexture>(texture, *this)
          .BindToSample(texture, std::ranges::count(call.shader->repeated, name) > 0);
      // Each sampler takes the next texture unit, counted over all uniforms of the call.
      return glUniform1i(location, unit++);
    }
    if (type == GL_FLOAT_MAT4) {
      const Matrix4 matrix = PropertyOf<Matrix4>(call, name);
      return glUniformMatrix4fv(location, 1, GL_FALSE, &matrix.columns[0].x);
    }
    // Floats and shorter vectors are also kept as a Vector4, of which they take the first
    // components.
    const auto [x, y, z, w] = PropertyOf<Vector4>(call, name);
    if (type == GL_FLOAT) glUniform1f(location, x);
    if (type == GL_FLOAT_VEC2) glUniform2f(location, x, y);
    if (type == GL_FLOAT_VEC3) glUniform3f(location, x, y, z);
    if (type == GL_FLOAT_VEC4) glUniform4f(location, x, y, z, w);
  }

  // As the first member it is destroyed last, so the context is still there when white_ goes.
  std::unique_ptr<GlContext> context_;
  bool isSoftware_ = RendererIsSoftware();
  Texture white_;
  Rect viewport_;
};

}  // namespace

std::unique_ptr<Gpu> MakeGlGpu(std::unique_ptr<GlContext> context) {
  return std::make_unique<GlGpu>(std::move(context));
}

}  // namespace vorn
