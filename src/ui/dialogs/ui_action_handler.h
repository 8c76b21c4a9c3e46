// A piece of the interface that has its own way to go. Who opened it by a script closes it so, and
// destroys only what has none.
#pragma once

namespace vorn {

class IUIActionHandler {
 public:
  virtual void Close() = 0;
  virtual ~IUIActionHandler() = default;
};

}  // namespace vorn
