// XML as plain values, each of which knows where it was written.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace vorn {

// Something in a file is wrong. Whoever throws it needn't know where: At() adds that.
class Mistake : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

struct FilePlace {
  std::string file;
  int line = 0;  // from 1; 0 for a file without lines
};

// Throws an AssetError: "ui/shop.xml:12: what".
[[noreturn]] void FailAt(const FilePlace& place, std::string_view what);

// Runs `read`, and gives what it throws this place, unless that names one already.
void RethrowAt(const FilePlace& place);
template <class Read>
void At(const FilePlace& place, Read read) {
  try {
    read();
  } catch (const std::runtime_error&) {
    RethrowAt(place);
  }
}

// Ids count within one use of one file, which is their scope. An outer use has the lower number.
using IdScope = int;

struct Attribute {
  std::string name;
  std::string value;
  FilePlace place;
  IdScope scope = 0;
};

struct Element {
  const Attribute* Find(std::string_view attribute) const;  // the last of that name, or null
  const std::string& Required(std::string_view attribute) const;

  std::string name;
  std::vector<Attribute> attributes;
  std::vector<Element> children;
  FilePlace place;
  // That of the file it stands in, then those of the templates whose root it is.
  std::vector<IdScope> scopes{0};
};

// The top element. Throws AssetError.
Element ParseXml(std::string_view text, const std::string& file);

}  // namespace vorn
