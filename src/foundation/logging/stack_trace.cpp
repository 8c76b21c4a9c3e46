/*
 * Writes a stack as text, one tab-separated line for each frame in the order given.
 */
#include "foundation/logging/stack_trace.h"

namespace vorn {

void WriteText(CharArray& out, const StackFrame& frame) {
  out.Write(frame.file).Write(':');
  // An unknown number leaves its place empty but keeps its colon, as in "a.cpp::".
  if (frame.line != 0) out.Write(frame.line);
  out.Write(':');
  if (frame.column != 0) out.Write(frame.column);
  if (!frame.method.empty()) out.Write('\t').Write(frame.method).Write(frame.parameterTypes);
  out.Write('\t');
  if (frame.codeOffset != 0) out.Write(frame.codeOffset);
  out.Write('\n');
}

void WriteText(CharArray& out, const StackTrace& stack) {
  for (const StackFrame& frame : stack) WriteText(out, frame);
}

}  // namespace vorn
