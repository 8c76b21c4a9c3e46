// The combiner lab's stage. While the combiner is being raised it stands there apart, in its
// pieces; otherwise whole. It follows the combiner by itself.
#pragma once

#include <optional>
#include <vector>

#include "screens/shared/showcase/troop_left_and_central_background_view.h"

namespace vorn {

class Combiner;

class CombinerLabView : public TroopLeftAndCentralBackgroundView {
 public:
  // Null also while another stage is in its place.
  static CombinerLabView* InstanceAsCombinerView();

  void SetCombiner(Combiner& combiner);
  bool IsLoading() const { return isLoading_; }

  void SetCelebrating(bool celebrating);  // meanwhile the stage is full of light

  void SetPostsShown(bool shown);  // on both sides of the giant; seen from behind, before him

  // ---- For the player to look at. What the combiner does comes before that ----
  void TryToggleCombineDecombine();  // not while it moves
  void PoseAsItIs();

 private:
  void Declare(Settings& settings) override;
  void OnCreated() override;
  void OnFrame() override;

  void ShowCombiner();
  void Pose(bool combined);
  void SetNearClipPlane(bool combined);

  Handle<SceneObject> celebration_;
  std::vector<Handle<SceneObject>> posts_;

  const Combiner* combiner_ = nullptr;
  Subscription onCombine_, onDecombine_;
  std::optional<bool> nextCombined_;  // what the combiner has asked for
  bool combined_ = false;             // or on its way there
  bool isHologram_ = false;
  bool isComingApart_ = false;
  bool isLoading_ = false;
};

}  // namespace vorn
