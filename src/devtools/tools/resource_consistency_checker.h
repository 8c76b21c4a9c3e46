// Loads every asset that the config names, and writes down those that fail. That takes minutes and
// leaves an empty scene; what it has checked it remembers, so that it goes on there when it was cut
// short.
#pragma once

#include <string>

namespace vorn::ResourceConsistencyChecker {

void RunCheck();  // nothing while one runs; it ends with the session
void PrintConsistencyResults();

}  // namespace vorn::ResourceConsistencyChecker
