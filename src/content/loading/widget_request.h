// One load into a widget, for as long as it is under way. It knows whether a later one has asked
// for something else, and no sprite stays transparent for a load that has ended.
#pragma once

#include <memory>
#include <string>

#include "engine/widgets/widget.h"

namespace vorn {

class WidgetRequest {
 public:
  WidgetRequest(Widget& widget, std::string wanted);  // an asset id or an address

  // False as well when the widget is gone, or has got the same from another request.
  bool IsWanted() const;
  void Close();  // it has been shown, or has failed for good

 private:
  struct Shared;
  struct Open;

  std::shared_ptr<Shared> shared_;  // with the other requests for the widget
  std::string wanted_;
};

}  // namespace vorn
