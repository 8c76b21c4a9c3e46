// What a tab of the event's dialog shows. The dialog hands each of them the event.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "foundation/collections/event.h"
#include "records/config/live.h"

namespace vorn {

class Label;
class UIScalingSprite;

// What the player has brought, or his alliance together, with its rank if that is known; empty for
// nothing.
std::string DescribeResult(const liveconfig::PointsEvent& event, int32_t rank = 0);
// The rank of his alliance, or 0, while the subscription lasts. The server tells it for the event
// that is to be seen; once the next one has taken that place, nothing is told.
Subscription AskForRank(const liveconfig::PointsEvent& event, std::function<void(int32_t)> tell);

class PointsEventPanel : public Component {
 public:
  // Who overrides it calls it too.
  virtual void SetEvent(const liveconfig::PointsEvent& event);

  void Declare(Settings& settings) override;

 protected:
  // A copy, since live configs come and go while a dialog is open.
  const liveconfig::PointsEvent& GetEvent() const { return event_; }

 private:
  void SetUpText();
  void SetUpImages();

  Handle<Label> name_, headline_, description_;
  Handle<UIScalingSprite> foregroundImage_, backgroundImage_;  // as the user's faction sees it

  liveconfig::PointsEvent event_;
};

}  // namespace vorn
