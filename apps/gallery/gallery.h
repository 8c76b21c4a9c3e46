// A client in which an exhibit sets things up and takes their pictures:
//
//   const Exhibit kMessages("messages", [](Gallery& gallery) {
//     BasicDialog::Show("Hello");
//     gallery.Shot("plain");
//   });
//
// A template in samples/widgets or samples/sheets needs no exhibit.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "session/stepped_client.h"
#include "system/files/folder.h"

namespace vorn {

class Gallery : public SteppedClient {
 public:
  // With a Lumarch player, the ports of the interface and the view, and nothing on the screen.
  explicit Gallery(Folder pictures);

  SceneObject& Show(std::string_view name);  // a template of widgets, under the root

  // Once what fades has arrived. It checks the layout too, and logs each flaw as an error.
  void Shot(const std::string& name, float afterSeconds = 0.5f);

  // Closes all dialogs and removes all that was shown.
  void Clear();

  std::set<std::string> screensShown;  // by the shots

 private:
  Folder pictures_;
};

// Each gets a Gallery of its own, and its pictures a folder of its name.
struct Exhibit {
  using Run = std::function<void(Gallery&)>;

  Exhibit(std::string name, Run run) { All()[std::move(name)] = std::move(run); }
  static std::map<std::string, Run>& All();
};

}  // namespace vorn
