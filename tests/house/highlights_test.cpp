// "Show me" of a quest leads to a control that there is.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>
#include <string>

#include "source_tree.h"

namespace vorn {
namespace {

// Gives what the first group of the pattern caught, so the pattern needs one. It reads all files
// below the folder, and a key found several times is kept once.
std::set<std::string> FindAll(const std::filesystem::path& folder, const std::regex& wanted) {
  std::set<std::string> found;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (!file.is_regular_file()) continue;
    std::ostringstream read;
    read << std::ifstream(file.path()).rdbuf();
    const std::string text = read.str();
    for (std::sregex_iterator at(text.begin(), text.end(), wanted), end; at != end; ++at) {
      found.insert((*at)[1]);
    }
  }
  return found;
}

TEST(Highlights, OfQuestsAreInATemplate) {
  const std::set<std::string> keys =
      FindAll(SourceTree() / "demo/assets/ui", std::regex(R"re(highlightKey="([^"]*)")re"));
  const std::set<std::string> wanted =
      FindAll(SourceTree() / "demo/config",
              std::regex(R"re(showActions \{\s*\[[\w.]*highlightUiAction\] \{ key: "([^"]*)")re"));
  // If the pattern no longer matched the config, the loop below would have nothing to check and
  // the test would pass for no reason.
  EXPECT_FALSE(wanted.empty());
  for (const std::string& key : wanted) EXPECT_TRUE(keys.contains(key)) << key;
}

}  // namespace
}  // namespace vorn
