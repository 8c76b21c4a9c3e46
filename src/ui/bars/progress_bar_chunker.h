// Steps as a row of equal bars: those that are done, the current one, those to come. See
// ui/parts/chunked_bar.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class BarSymbol;

class ProgressBarChunker : public Component {
 public:
  // `currentChunk` counts from 0, and so is the number of those that are done.
  void Setup(int32_t currentChunk, int32_t totalChunks);

  void Declare(Settings& settings) override;

 private:
  Handle<BarSymbol> firstBar_;  // the others are copies beside it
  std::vector<Handle<BarSymbol>> bars_;
};

}  // namespace vorn
