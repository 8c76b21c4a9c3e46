// Any bytes as a label's text, in any frame: markup and layout must keep their promises, and every
// question about the text must have an answer.
#include <fuzzer/FuzzedDataProvider.h>

#include <cstdlib>

#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_root.h"
#include "system/files/packaged_resources.h"

namespace {

using namespace vorn;

struct Stage {
  Stage() {
    Service<Assets>().Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
    SceneObject& root = SceneObject::Create("root");
    root.Add<UiRoot>();
    label = &SceneObject::Create("label", &root).Add<Label>();
    label->SetFont(&Service<Assets>().Load<Font>("fonts/display"));
  }

  FrameClock clock{std::chrono::steady_clock::now};
  RoutineScheduler routines{clock};
  Scene scene{clock, routines};
  Label* label;
};

void Require(bool promise) {
  if (!promise) std::abort();
}

// The lines follow one another, and only a single character may be wider than the label.
void CheckLines(const Label& label) {
  size_t next = 0;
  for (const TextLayout::Line& line : label.Fitted().Lines()) {
    Require(line.begin == next && line.end >= line.begin);
    Require(line.width <= label.Width() + 0.1f || line.width <= 3.0f * label.Fitted().FontSize());
    next = line.end;
  }
  Require(next <= label.Fitted().Letters().size());
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Stage& stage = *new Stage;  // ending it would come after what it uses
  FuzzedDataProvider input(data, size);
  const auto upTo = [&](int most) { return input.ConsumeIntegralInRange(0, most); };
  Label& label = *stage.label;
  label.SetSize(upTo(255) - 1, upTo(255) - 1);
  label.SetFontSize(upTo(40) - 1);
  label.SetMaxLines(upTo(4) - 1);
  label.SetOverflow(static_cast<Label::Overflow>(upTo(3)));
  label.SetAlign(static_cast<Pivot>(upTo(8)));
  label.SetOutline(kBlack, upTo(1));
  const Vector2 point{upTo(255) - 128.0f, upTo(255) - 128.0f};
  const size_t offset = upTo(255);
  const std::string text = input.ConsumeRemainingBytesAsString();
  label.SetText(text);

  Require(ParseMarkup(StripMarkup(text)).styles.size() == 1);
  CheckLines(label);
  Require(label.OffsetAt(point) <= text.size());
  Require(label.CaretAt(offset).height > 0);
  if (const auto link = label.LinkAt(point)) Require(text.find(*link) != text.npos);
  stage.scene.RunFrame();
  Require(label.Geometry().vertices.size() <= 4 * 4 * text.size());
  return 0;
}
