/*
 * Shows progress in steps by filling whole bars, which it copies from the first as needed and
 * keeps. Setup() may be called again with other counts: it adds the bars that are lacking, hides
 * the surplus and sets each one anew.
 */
#include "ui/bars/progress_bar_chunker.h"

#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "ui/bars/bar_symbol.h"

namespace vorn {

void ProgressBarChunker::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("firstBar", firstBar_);
}

void ProgressBarChunker::Setup(int32_t currentChunk, int32_t totalChunks) {
  if (bars_.empty()) bars_.push_back(firstBar_);
  const SceneObject& first = firstBar_->Object();
  while (std::ssize(bars_) < totalChunks) {
    bars_.emplace_back(Instantiate(first, first.Parent()).Get<BarSymbol>());
  }
  for (int32_t chunk = 0; chunk < std::ssize(bars_); ++chunk) {
    BarSymbol& bar = *bars_[chunk];
    bar.Object().SetActive(chunk < totalChunks);
    bar.SetValue(chunk < currentChunk ? 1 : 0, /*cap=*/1);
    // Setup(2, 5) fills bars 0 and 1, gives bar 2 its second fill and leaves 3 and 4 empty. The
    // cap of 1 from the call before still holds here.
    bar.SetSecondaryValue(chunk == currentChunk ? 1 : 0);
  }
}

REGISTER_COMPONENT(ProgressBarChunker);

}  // namespace vorn
