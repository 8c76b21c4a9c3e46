#include "foundation/logging/console_logger.h"

#include <cstdio>
#include <string>

#include "foundation/text/utf8.h"

namespace vorn {

void ConsoleLogger::HandleLog(int64_t, const LogEntry& entry) {
  if (entry.level < from) return;
  CharArray line;
  entry.WriteFull(line);
  // A message may quote what came from outside, which must not get to steer the terminal.
  const std::string text = WithoutControlCharacters(line.View(), U"\t\n") + '\n';
  std::fwrite(text.data(), 1, text.size(), entry.level >= toErrorFrom_ ? stderr : stdout);
}

}  // namespace vorn
