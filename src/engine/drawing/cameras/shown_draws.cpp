/*
 * Records what the given cameras would draw, with copies of the values that may change, and
 * compares this with the record of the previous call. Each call replaces that record, so a caller
 * that leaves a frame out is compared with an older one.
 */
#include "engine/drawing/cameras/shown_draws.h"

#include <utility>

#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/renderers/renderer.h"
#include "engine/scene/roll.h"
#include "engine/scene/scene.h"

namespace vorn {

bool ShownDraws::AreRepeatedBy(const std::vector<const Camera*>& cameras,
                               const Properties& globals) {
  Frame now{.globals = globals};
  bool moves = false;
  for (const Camera* camera : cameras) {
    now.views.push_back(camera->WorldToClip());
    list_.Reset(*camera);
    Service<Roll<Renderer>>().ForEach([&](Renderer& renderer) {
      if (camera->layers.Has(renderer.Object().layer)) renderer.Submit(list_);
    });
    for (const Draw& draw : list_.Draws()) {
      const Properties own = draw.properties ? *draw.properties : Properties();
      // Time and new pixels change the picture while every recorded value stays equal.
      moves |=
          draw.material->shader->UsesTime() || own.HasNewPixels() || draw.material->HasNewPixels();
      now.draws.push_back({draw, draw.mesh->serial, draw.mesh->Version(), draw.material->serial,
                           own, *draw.material});
    }
  }
  // Replaced even when the answer is no, as the next call compares with this frame.
  const Frame before = std::exchange(last_, std::move(now));
  return !moves && before == last_;
}

}  // namespace vorn
