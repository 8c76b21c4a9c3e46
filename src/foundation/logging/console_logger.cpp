#include "foundation/logging/console_logger.h"

#include <cstdio>

namespace vorn {

void ConsoleLogger::HandleLog(int64_t, const LogEntry& entry) {
  CharArray line;
  entry.WriteFull(line);
  line.Write('\n');
  std::fwrite(line.View().data(), 1, line.Length(), entry.level >= toErrorFrom_ ? stderr : stdout);
}

}  // namespace vorn
