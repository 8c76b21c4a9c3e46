// Feeds the engine's log into the logger.
#pragma once

namespace vorn::MavelLogHandler {

// From now on every engine message becomes one log message, however often this is called.
void Install();

}  // namespace vorn::MavelLogHandler
