/*
 * Builds the border from one mesh per closed tile beside open ground, and fades it as a whole.
 * Changes in the world merely set `invalidated_`; OnFrame then starts Regenerate, which walks the
 * grid over several frames and has Lay add, change or remove pieces. In a battle OnFrame drives
 * the alpha, while at home the flash started after a move does. Hide drops all pieces and marks
 * the border stale, so the next showing builds it afresh.
 */
#include "view/grids/world_deployability_grid.h"

#include <algorithm>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/entity/entity_owner.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr int64_t kEdgesOnlyBudgetFactor = 100;          // such a tile is quick to judge
constexpr float kFlashInRate = 1, kFlashOutRate = 0.5f;  // [alpha a second]
constexpr float kFlashHoldSeconds = 2;
constexpr float kMaxAlpha = 0.8f;
constexpr float kFadeInSeconds = 0.25f, kFadeOutSeconds = 3;  // between the alphas 0 and 1

}  // namespace

REGISTER_COMPONENT(WorldDeployabilityGrid);

std::optional<BorderPiece> BorderPiece::At(TilePosition tile,
                                           const std::function<bool(TilePosition)>& isOpen) {
  using enum Kind;
  // Applies when both neighbours are open; a rule for a single neighbour names it twice.
  struct Rule {
    TilePosition open, alsoOpen;
    BorderPiece piece;
  };
  constexpr TilePosition kLeft{-1, 0}, kRight{1, 0}, kUp{0, 1}, kDown{0, -1};
  // The first match wins, so the order counts: corners stand before the lines they contain, and
  // diagonals come last. With the tiles below and to the left open, the result is an outer corner
  // at 180 degrees; with just the one below, a line at 90.
  static constexpr Rule kRules[] = {
      {kDown, kLeft, {kOuterCorner, 180}},
      {kDown, kRight, {kOuterCorner, 90}},
      {kDown, kDown, {kLine, 90}},
      {kLeft, kUp, {kOuterCorner, -90}},
      {kLeft, kLeft, {kLine, 180}},
      {kUp, kRight, {kOuterCorner, 0}},
      {kUp, kUp, {kLine, -90}},
      {kRight, kRight, {kLine, 0}},
      {{1, 1}, {1, 1}, {kInnerCorner, 0}},
      {{1, -1}, {1, -1}, {kInnerCorner, 90}},
      {{-1, 1}, {-1, 1}, {kInnerCorner, -90}},
      {{-1, -1}, {-1, -1}, {kInnerCorner, 180}},
  };
  if (isOpen(tile)) return {};
  for (const auto& [open, alsoOpen, piece] : kRules) {
    if (isOpen(tile + open) && isOpen(tile + alsoOpen)) return piece;
  }
  return {};
}

void WorldDeployabilityGrid::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("material", material_);
  settings.Add("spriteColor", spriteColor_);
}

void WorldDeployabilityGrid::OnCreated() {
  using config::BattleConfig;
  // Must keep the order of BorderPiece::Kind, because Lay uses the kind as an index into
  // `meshes_`.
  for (const auto asset : {&BattleConfig::deployLine, &BattleConfig::deployLineOutward,
                           &BattleConfig::deployLineInward}) {
    meshes_.emplace_back(Service<ResourceLoader>().LoadWithFallback<Mesh>(
        [asset](const GameData& data) { return (data.WorldConfig().*asset)(); }));
  }
}

// Its routines end with its activity, however far they have come.
void WorldDeployabilityGrid::OnDisabled() {
  // A pass cut short leaves the border half updated, so it has to be redone. Without a battle the
  // flash that would have hidden it has ended as well, so it is hidden here.
  invalidated_ = true;
  if (world_ && !world_->BattleDirector()) Hide();
}

void WorldDeployabilityGrid::WorldChanged(TileWorld* world) {
  flashing_.Stop();
  Hide();
  // The old world's subscriptions go before those of the new one are added.
  onWorld_.clear();
  world_ = world;
  if (!world) return;
  if (auto* editor = world->FindComponent<WorldEditor>()) {
    onWorld_.push_back(editor->Mode().movingChanged.Subscribe([this, editor] {
      invalidated_ = true;
      // The border is stale after either change, but it flashes only when nothing is being moved
      // any more.
      if (editor->Mover().Moving() || !IsActiveAndEnabled()) return;
      flashing_.Stop();
      // The flash starts from the present alpha, so another move during the fade-out brings the
      // border back without a jump.
      flashing_ = Start(FadeInThenOutTask());
    }));
  }
  // By the other rules no building has a say in it.
  const GameFeatures& rules = world->Tunables();
  if (world->DefensiveOwner() && !rules.Deploy_DeployAnywhere && !rules.Deploy_EdgesOnly) {
    onWorld_.push_back(
        world->DefensiveOwner()->ownedEntityRemoved.Subscribe([this](const TileEntity& entity) {
          invalidated_ |= entity.TemplateAsBuilding() != nullptr;
        }));
  }
}

void WorldDeployabilityGrid::Show() {
  shown_ = true;
  SetAlpha(kMaxAlpha);
}

void WorldDeployabilityGrid::Hide() {
  // Stopped first, or the routine could go on laying pieces after they have been cleared.
  regenerating_.Stop();
  for (const auto& [tile, piece] : std::exchange(pieces_, {})) {
    if (piece) piece->Object().Destroy();
  }
  alpha_ = 0;
  shown_ = false;
  invalidated_ = true;
}

void WorldDeployabilityGrid::OnFrame() {
  if (!world_ || !WorldView::IsReady()) return;
  if (const BattleDirector* director = world_->BattleDirector()) {
    Fade(director->IsDraggingSpell() || director->Stage() == BattleDirectorStage::NotStarted);
  }
  // Waits until all meshes are loaded. A change during a running pass stays noted in
  // `invalidated_` and leads to another pass afterwards.
  if (!shown_ || !invalidated_ || regenerating_.IsRunning() || Contains(meshes_, nullptr)) return;
  // Cleared before the start, so that a change during the pass isn't lost.
  invalidated_ = false;
  const int64_t factor = world_->Tunables().Deploy_EdgesOnly ? kEdgesOnlyBudgetFactor : 1;
  // The product is formed in 64 bits and then limited for the int32_t parameter. A cycle of 50
  // becomes 5000 tiles a frame with edges only.
  regenerating_ = Start(Regenerate(Saturate(world_->Setup().maxDeployabilityGridCycle * factor)));
}

// ---- Fading ----

void WorldDeployabilityGrid::Fade(bool in) {
  // The negative divisor makes the step negative when fading out. As alpha ends at 0.8, fading in
  // takes 0.2 s and fading out 2.4 s.
  const float step = SceneClock().DeltaTime() / (in ? kFadeInSeconds : -kFadeOutSeconds);
  SetAlpha(alpha_ + step);
}

void WorldDeployabilityGrid::SetAlpha(float alpha) {
  alpha = std::max(0.0f, std::min(alpha, kMaxAlpha));
  // At either limit the alpha no longer changes, and the pieces aren't touched.
  if (std::exchange(alpha_, alpha) == alpha) return;
  for (const auto& [tile, piece] : pieces_) Tint(*piece);
}

void WorldDeployabilityGrid::Tint(MeshRenderer& piece) const {
  piece.tint = {spriteColor_.r, spriteColor_.g, spriteColor_.b, alpha_};
  // Fully transparent pieces are switched off rather than drawn.
  piece.SetEnabled(alpha_ > 0);
}

FrameRoutine WorldDeployabilityGrid::FadeInThenOutTask() {
  shown_ = true;
  // SetAlpha clamps to exactly kMaxAlpha and 0, so both loops end. From 0 the whole flash lasts
  // about 0.8 + 2 + 1.6 = 4.4 s.
  while (alpha_ < kMaxAlpha) {
    SetAlpha(alpha_ + kFlashInRate * SceneClock().DeltaTime());
    co_await NextFrame();
  }
  co_await Seconds(kFlashHoldSeconds);
  while (alpha_ > 0) {
    SetAlpha(alpha_ - kFlashOutRate * SceneClock().DeltaTime());
    co_await NextFrame();
  }
  Hide();
}

// ---- The pieces ----

// From the attacker's side, where the player looks first.
FrameRoutine WorldDeployabilityGrid::Regenerate(int32_t tilesPerFrame) {
  const GameFeatures& rules = world_->Tunables();
  // Widens the scan on all sides. With a width of 40 and an edge width of 3, the bound is 4 and x
  // runs from 46 down to -5; without edges only, from 42 to -1.
  const int32_t bound = rules.Deploy_EdgesOnly ? rules.Deploy_EdgeWidth + 1 : 0;
  const std::function<bool(TilePosition)> isOpen = [this](TilePosition tile) {
    return world_->Inputs().CanDeployAt(tile.x, tile.y);
  };
  int32_t budget = tilesPerFrame;
  for (int32_t x = world_->Setup().width + bound + 2; x >= -bound - 1; --x) {
    for (int32_t y = world_->Setup().height + bound + 2; y >= -bound - 1; --y) {
      // Old pieces stay until the scan reaches their tile, so the border changes in place instead
      // of vanishing during a pass.
      Lay({x, y}, BorderPiece::At({x, y}, isOpen));
      // Closed and open tiles cost the same share of the budget. Even with a budget of 0 one tile
      // is handled each frame, so the pass still ends.
      if (--budget > 0) continue;
      budget = tilesPerFrame;
      co_await NextFrame();
    }
  }
}

void WorldDeployabilityGrid::Lay(TilePosition tile, std::optional<BorderPiece> piece) {
  if (!piece) {
    // Takes the entry out of the map together with its object, so no dead handle is left for
    // SetAlpha to tint.
    if (const auto old = pieces_.extract({tile.x, tile.y})) old.mapped()->Object().Destroy();
    return;
  }
  Handle<MeshRenderer>& model = pieces_[{tile.x, tile.y}];
  // An existing piece is reused and just gets its mesh and rotation anew below.
  if (!model) {
    SceneObject& object = SceneObject::Create("piece", &Object());
    object.SetLocalPosition(SwapYZ(tile.ToCentreVector3()));
    model = &object.Add<MeshRenderer>();
    model->SetSharedMaterial(material_);
    model->castsShadows = false;
    // SetAlpha tints on a change of alpha only, so a piece laid at a steady alpha needs its tint
    // here.
    Tint(*model);
  }
  model->mesh = meshes_[static_cast<size_t>(piece->kind)];
  model->Object().SetLocalRotation(Euler(0, piece->degrees, 0));
}

}  // namespace vorn
