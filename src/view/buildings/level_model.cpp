/*
 * Builds one mesh for each level from the shapes in a template and swaps them as the building's
 * level changes. While the template is read, ReadElement adds each child to the builders of the
 * levels that it spans, and OnRead then turns the builders into meshes. Afterwards only ShowLevel
 * is needed, which picks the mesh and moves the object.
 */
#include "view/buildings/level_model.h"

#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/templates/settings.h"

namespace vorn {
namespace {

// What a <levels> element says.
struct LevelSpan {
  void Declare(Settings& settings) {
    settings.Add("from", from);
    settings.Add("to", to);
    settings.Add("rise", rise);
    settings.Add("stretch", stretch);
  }

  // The group in the pose that it has at that level.
  Element PosedAt(Element group, int32_t level) const {
    // Counted from level 1, not from the span's own start: with from 2 and a rise of 0.3, the
    // shapes stand 0.3 up at level 2 and 0.6 at level 3. A stretch of 0.2 makes them 1.4 times as
    // tall at level 3.
    const auto steps = static_cast<float>(level - 1);
    group.attributes.push_back({"position", fmt::format("0 {} 0", rise * steps)});
    group.attributes.push_back({"scale", fmt::format("1 {} 1", 1 + stretch * steps)});
    return group;
  }

  int32_t from = 1;
  int32_t to = LevelModel::kTopLevel;
  float rise = 0;
  float stretch = 0;
};

}  // namespace

REGISTER_ELEMENT(LevelModel, "levelModel");

void LevelModel::ShowLevel(const SceneObject& root, int32_t level) {
  // Inactive ones are included, so that a part that is hidden now has the right level when it is
  // shown.
  for (LevelModel* model : root.GetAllInChildren<LevelModel>(Inactive::kInclude)) {
    model->SetLevel(std::clamp(level, 1, kTopLevel));
  }
}

void LevelModel::SetLevel(int32_t level) {
  // The move is relative to the old level: with a rise of 0.3, going from 1 to 3 lifts by 0.6 and
  // going back lowers by the same. So the place that the template gave the object is kept.
  const auto steps = static_cast<float>(level - std::exchange(level_, level));
  Object().SetLocalPosition(Object().LocalPosition() + kViewUp * (rise_ * steps));
  // A model without meshes by level keeps the mesh it has. The index relies on ShowLevel's clamp
  // to at least 1.
  if (level <= std::ssize(meshes_)) mesh = meshes_[level - 1];
}

void LevelModel::Declare(Settings& settings) {
  MeshRenderer::Declare(settings);
  settings.Add("color", color_);
  settings.Add("rise", rise_);
  settings.Add("levelMesh", meshes_);
}

bool LevelModel::ReadElement(const Element& element, Reading& reading) {
  LevelSpan span;
  // The group carries the defaults for color and bottom. An ordinary element is its only child
  // and, with the span's defaults, goes to every level.
  Element group{
      "shapes", {{"color", color_, element.place}, {"omit", "bottom"}}, {element}, element.place};
  if (element.name == "levels") {
    reading.ReadRecord({element.name, element.attributes, {}, element.place, {}},
                       Settings::Of(span));
    group.children = element.children;
  }
  // Every level gets a builder, even one that no shape reaches, so that a mesh's index stays its
  // level less one.
  builders_.resize(kTopLevel);
  for (int32_t level = std::max(span.from, 1); level <= std::min(span.to, kTopLevel); ++level) {
    builders_[level - 1].Add(span.PosedAt(group, level), reading);
  }
  return true;
}

void LevelModel::OnRead(Reading& reading) {
  MeshRenderer::OnRead(reading);
  // Taking the builders out frees them once the meshes are made.
  for (const ShapeBuilder& builder : std::exchange(builders_, {})) {
    auto made = std::make_unique<Mesh>();
    builder.Fill(*made);
    // Levels that look alike share their mesh, and so their call of the Gpu.
    const Mesh* before = meshes_.empty() ? nullptr : meshes_.back().Get();
    const bool same =
        before && before->positions == made->positions && before->colors == made->colors;
    meshes_.push_back(same ? meshes_.back().Get() : &reading.Keep(std::move(made)));
  }
  if (!meshes_.empty()) mesh = meshes_.front();
}

}  // namespace vorn
