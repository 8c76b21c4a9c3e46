// 2,000 lit objects of 20 meshes, 500 of them animated: our frame against the same triangles sent
// by hand, and our frame without the GL.

#include <GLES3/gl3.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <vector>

#include "allocation_count.h"
#include "counting_gpu.h"
#include "engine/assets/assets.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/stepped_scene.h"
#include "engine/templates/object_template.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

// Every fourth of the 2,000 objects is animated, which makes the 500, and 50 columns give 40 rows.
constexpr int kObjects = 2000, kMeshes = 20, kAnimatedEvery = 4, kColumns = 50;
constexpr int kRounds = 120;

// "mesh7", "clip", "still7", "moving7" and "view".
class BenchAssets : public AssetSource {
  std::optional<std::string> Read(std::string_view file) const override {
    if (file == "view.xml") {
      return R"(<object><use template="scenes/parts/sun"/><camera position="0 46 -36"
                rotation="54 0 0" fieldOfView="40" near="10" far="200" background="grass"/></object>)";
    }
    if (file == "clip.xml") {
      return R"(<clip wrap="loop"><track property="rotation" keys="0: 0, 2: 0 360 0"/>
                <track property="offset" keys="smooth 0: 0, 1: 0 0.5 0, 2: 0"/></clip>)";
    }
    for (int i = 0; i < kMeshes; ++i) {
      if (file == fmt::format("mesh{}.xml", i)) {
        // The meshes have 4 to 7 sides and grow in height from 0.5 to 1.26, so they differ in
        // triangles as well as in size: mesh 7 has 7 sides and a height of 0.78.
        return fmt::format(
            R"(<shapes><prism sides="{}" radius="0.45" height="{}" taper="0.7" top="gold"/></shapes>)",
            4 + i % 4, 0.5 + i * 0.04);
      }
      if (file == fmt::format("still{}.xml", i)) return fmt::format(R"(<model mesh="mesh{}"/>)", i);
      if (file == fmt::format("moving{}.xml", i)) {
        return fmt::format(R"(<model mesh="mesh{}"><ClipPlayer clip="clip" play="clip"/></model>)",
                           i);
      }
    }
    return std::nullopt;
  }
};

void Populate() {
  Assets& assets = Service<Assets>();
  assets.Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
  assets.Mount(std::make_unique<BenchAssets>());
  assets.Load<ObjectTemplate>("view").Instantiate();
  for (int i = 0; i < kObjects; ++i) {
    // Seven objects in a row share a mesh, and among any seven there is an animated one, so each
    // mesh is used both still and moving. Object 100 is "moving14"; object 143 begins again with
    // mesh 0.
    const auto name = fmt::format("{}{}", i % kAnimatedEvery ? "still" : "moving", i / 7 % kMeshes);
    assets.Load<ObjectTemplate>(name).Instantiate(nullptr, [&](SceneObject& object) {
      // Centers the grid on the origin: object 0 is at -24.5, -19.5 and object 1999 at 24.5, 19.5.
      // The row is a division of integers, which drops the rest.
      object.SetLocalPosition({i % kColumns - 24.5f, 0, i / kColumns - 19.5f});
    });
  }
}

// The peer: all triangles in one buffer, already where they belong, in one call.
class BareGl {
 public:
  // Needs a current GL and a scene that is already populated. Matrices and camera are read once,
  // so the animated objects stay in the pose that they have now.
  explicit BareGl(const Scene& scene) {
    for (const MeshRenderer* model : scene.FindAll<MeshRenderer>()) {
      all_.Append(*model->mesh, model->Object().LocalToWorld());
    }
    Attach(GL_VERTEX_SHADER, R"(#version 300 es
        layout(location = 0) in vec4 position; layout(location = 1) in vec3 normal;
        layout(location = 2) in vec3 color; uniform mat4 view; out vec3 lit;
        void main() {
          gl_Position = view * position;
          lit = color * (0.65 + 0.4 * max(dot(normal, vec3(-0.58, 0.79, 0.19)), 0.0));
        })");
    Attach(GL_FRAGMENT_SHADER, R"(#version 300 es
        precision highp float; in vec3 lit; out vec4 fragment;
        void main() { fragment = vec4(lit, 1.0); })");
    glLinkProgram(program_);
    // The uniform below is set in the program in use, so this has to come before it, and after
    // linking.
    glUseProgram(program_);
    const Matrix4 view = scene.Find<Camera>()->WorldToClip();
    glUniformMatrix4fv(glGetUniformLocation(program_, "view"), 1, GL_FALSE, &view.columns[0].x);

    glGenVertexArrays(1, &array_);
    // The vertex array remembers the index buffer and the attributes that are set while it is
    // bound. That is why it is bound before they are filled, and why Draw needs to bind nothing
    // else.
    glBindVertexArray(array_);
    Fill(GL_ELEMENT_ARRAY_BUFFER, all_.indices);
    Attribute(0, all_.positions);
    Attribute(1, all_.normals);
    Attribute(2, all_.colors);
  }

  size_t Triangles() const { return all_.indices.size() / 3; }

  // Into the target of the engine's last frame, and with its depth test and culling.
  void Draw() const {
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glUseProgram(program_);
    glBindVertexArray(array_);
    glDrawElements(GL_TRIANGLES, all_.indices.size(), GL_UNSIGNED_INT, nullptr);
    // The GL keeps an error until it is asked, so one from the constructor shows here too, as does
    // a program that didn't link, which can't be used.
    if (glGetError() != GL_NO_ERROR) throw std::runtime_error("The GL has a complaint.");
  }

 private:
  void Attach(GLenum kind, const char* code) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &code, nullptr);
    glCompileShader(shader);
    glAttachShader(program_, shader);
  }
  template <class T>
  static void Fill(GLenum kind, const std::vector<T>& list) {
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(kind, buffer);
    glBufferData(kind, list.size() * sizeof(T), list.data(), GL_STATIC_DRAW);
  }
  template <class T>
  static void Attribute(GLuint number, const std::vector<T>& list) {
    Fill(GL_ARRAY_BUFFER, list);
    glEnableVertexAttribArray(number);
    // Three floats are read from each element, and the stride skips what else T may hold. For the
    // shader's vec4 position the GL adds a w of 1, without which the view couldn't move the
    // points.
    glVertexAttribPointer(number, 3, GL_FLOAT, GL_FALSE, sizeof(T), nullptr);
  }

  MeshData all_;
  // Created before the constructor's body runs, which attaches the shaders to it.
  GLuint program_ = glCreateProgram();
  GLuint array_ = 0;
};

// [ms] of each, taken in turns: what a tenth of its rounds beat, as other programs disturb the
// rest.
template <class... Work>
std::array<double, sizeof...(Work)> Milliseconds(Work... work) {
  std::array<std::array<double, kRounds>, sizeof...(Work)> times;
  const auto time = [](auto& one) {
    const auto start = std::chrono::steady_clock::now();
    one();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
        .count();
  };
  for (int round = 0; round < kRounds; ++round) {
    // A fold over the comma runs the works from left to right, so i gives each its own row, in the
    // order of the arguments.
    size_t i = 0;
    ((times[i++][round] = time(work)), ...);
  }
  std::array<double, sizeof...(Work)> typical;
  for (size_t i = 0; i < typical.size(); ++i) {
    std::ranges::sort(times[i]);
    // Of 120 sorted rounds this is number 12 counted from 0, so twelve were at least as fast.
    typical[i] = times[i][kRounds / 10];
  }
  return typical;
}

void Run() {
  SteppedScene stepped;
  Populate();
  Drawing& drawing = Service<Drawing>();
  drawing.Start(Gpu::OpenOffScreen());
  drawing.samples = 1;
  // Without glFinish only the sending of the commands would be timed, not the drawing.
  const auto frame = [&] { stepped.RunFrames(), glFinish(); };

  // Frames that aren't timed, so that work done only once at the start stays out of the rounds.
  stepped.RunFrames(3);
  const auto [withShadows] = Milliseconds(frame);
  const size_t allocationsBefore = allocations;
  stepped.RunFrames(kRounds);
  const size_t allocated = allocations - allocationsBefore;

  Service<Lighting>().shadows = false;  // the peer has none
  stepped.RunFrames(3);
  // Made only now, since it needs the GL that Start opened. In each round our frame goes first and
  // leaves the target and the state that the bare drawing uses.
  const BareGl bare(stepped.scene);
  const auto [ours, theirs] = Milliseconds(frame, [&] { bare.Draw(), glFinish(); });

  GpuCounts counts;
  // The shadows are on again, so own_ms includes what they cost the engine, unlike the frame that
  // is compared with the bare GL.
  Service<Lighting>().shadows = true;
  drawing.Start(std::make_unique<CountingGpu>(counts));
  const auto [own] = Milliseconds([&] { stepped.RunFrames(); });
  const size_t triangles = counts.trianglesOfLastPass;
  // The comparison is fair only if both draw the same, so a single triangle left out by the
  // engine's last pass ends the run. Triangles() reads just the list in memory and doesn't need
  // the GL.
  if (triangles != bare.Triangles()) throw std::logic_error("Not all triangles were drawn.");

  fmt::print("scene.triangles {}\nscene.frame_ms {:.2f}\nscene.bare_gl_ms {:.2f}\n", triangles,
             ours, theirs);
  // A ratio of 1 means as fast as the bare GL, and 0.5 that our frame takes twice as long.
  fmt::print("scene.vs_bare_gl {:.2f}\nscene.own_ms {:.3f}\n", theirs / ours, own);
  fmt::print("scene.allocs_per_frame {:g}\n", static_cast<double>(allocated) / kRounds);
  fmt::print("scene.frame_with_shadows_ms {:.2f}\n", withShadows);
}

}  // namespace
}  // namespace vorn

int main() {
  vorn::Run();
}
