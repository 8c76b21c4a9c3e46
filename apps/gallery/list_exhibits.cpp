// Tables, grids, an open drop-down list, and the blur behind dialogs.
#include <algorithm>
#include <array>
#include <numeric>

#include "config/access/config.h"
#include "content/device/vorn_device.h"
#include "engine/assets/assets.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "gallery/gallery.h"
#include "ui/backgrounds/background_ui_blur.h"
#include "ui/dialogs/root_ui.h"
#include "ui/tables/generic_selector_grid.h"
#include "ui/tables/qv_ui_grid.h"
#include "ui/tables/ui_scrollable_popup_list.h"

namespace vorn {
namespace {

// Counts from 0, so a number is also its place in the list; a count of 0 gives an empty list.
std::vector<int> SampleNumbers(int count) {
  std::vector<int> numbers(count);
  std::iota(numbers.begin(), numbers.end(), 0);
  return numbers;
}

// Whichever of these widgets the cell has.
void FillSampleCell(SceneObject& cell, int number) {
  constexpr std::array kBuildings = {"bolt-tower", "mortar", "arc-coil", "chill-lamp"};
  // The names repeat every four cells: number 5 is a "mortar", since 5 % 4 = 1.
  const std::string key = kBuildings[number % kBuildings.size()];
  std::string picture = key;
  // Text keys have hyphens where the sprites' names have underscores: "bolt-tower" is drawn as
  // "bolt_tower".
  std::ranges::replace(picture, '-', '_');
  // Every cell template filled here needs a "picture" with a Sprite, while "chosen" may be absent.
  cell.FindChild("picture")->Get<Sprite>()->SetSprite(picture);
  if (SceneObject* mark = cell.FindChild("chosen")) mark->SetActive(number == 5);
  // Labels that are switched off count too, because "about" is hidden for two numbers in three and
  // has to be found again if its cell is filled for another number.
  for (Label* label : cell.GetAllInChildren<Label>(Inactive::kInclude)) {
    SceneObject& object = label->Object();
    if (object.name == "name") label->SetKey(key);
    // Shown counting from 1, so number 41000 reads as 41001 with its separators.
    if (object.name == "number") label->SetText(AddCommasToNumber(number + 1));
    // The comma puts both calls under the one condition; the description is shown for 0, 3, 6 and
    // so on.
    if (object.name == "about") label->SetKey(key + "_desc"), object.SetActive(number % 3 == 0);
  }
}

void ShowBlurredIsland() {
  // The device profile is applied before the blur is created, so that the blur starts out under
  // it.
  Service<VornDevice>().GetAndApplyProfile(Config::Shared(), {"one that can blur", 8192});
  const SceneObject& island =
      Service<Assets>().Load<ObjectTemplate>("samples/island").Instantiate();
  // The blur hangs under the root but takes its picture from the camera within the island made
  // just above.
  BackgroundUIBlur::Create(RootUI::Instance().Object())
      .BlurOutCamera({island.GetInChildren<Camera>()});
}

const Exhibit kLists("lists", [](Gallery& gallery) {
  const auto tables = gallery.Show("samples/lists/tables").GetAllInChildren<QVPooledUITable>();
  // A long list, scrolled far from its start, shows that cells are filled by number wherever the
  // view stands.
  tables[0]->Populate(SampleNumbers(100'000), FillSampleCell);
  tables[0]->ScrollToIndex(41'000, 0);
  // Two sections of 2 and 6 cells. The numbers run on across them, so the marked 5 is the fourth
  // cell of the second section, whose header is "shop-economy".
  tables[1]->PopulateSections(
      std::vector<std::vector<int>>{{0, 1}, {2, 3, 4, 5, 6, 7}},
      [](Label& header, int section) { header.SetKey(section ? "shop-economy" : "shop-defences"); },
      FillSampleCell);
  // A table with no rows at all, for the look of an empty list.
  tables[2]->Populate(SampleNumbers(0), FillSampleCell);
  gallery.Shot("tables");
  gallery.Clear();

  const SceneObject& grids = gallery.Show("samples/lists/grids");
  grids.GetInChildren<QVPooledUITable>()->Populate(SampleNumbers(12), FillSampleCell);
  grids.GetInChildren<QVUIGrid>()->Populate(SampleNumbers(6), FillSampleCell);
  grids.GetInChildren<GenericSelectorGrid>()->Populate(SampleNumbers(100), FillSampleCell);
  gallery.Shot("grids");
  gallery.Clear();

  ShowBlurredIsland();
  // Opened after the blur is in place, so that one picture shows both; back() takes the last list
  // in the template.
  gallery.Show("samples/widgets/tabs").GetAllInChildren<UIScrollablePopupList>().back()->Show();
  gallery.Shot("drop-down-and-blur");
});

}  // namespace
}  // namespace vorn
