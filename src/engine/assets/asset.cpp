/*
 * Keeps the list of asset kinds, which fills itself as the constructors of AssetKind run, and
 * gives assets their default way of being read.
 */
#include "engine/assets/asset.h"

#include "engine/templates/reading.h"
#include "foundation/collections/lists.h"

namespace vorn {
namespace {

std::vector<const AssetKind*>& RegisteredKinds() {
  // Local to the function, so that it exists before the first kind registers, whichever source
  // file is initialized first.
  static std::vector<const AssetKind*> kinds;
  return kinds;
}

}  // namespace

void Asset::ReadXml(const Element& root) {
  Reading(*this).Read(root, *this);
}

void Asset::ReadBytes(std::string_view /*bytes*/) {
  throw std::logic_error("This class of asset is written as XML.");
}

AssetKind::AssetKind(std::string_view filesOfKind, Maker maker) : files(filesOfKind), make(maker) {
  // Only the address is kept, so a kind has to live as long as the list is used.
  RegisteredKinds().push_back(this);
}

const std::vector<const AssetKind*>& AssetKind::All() {
  return RegisteredKinds();
}

const AssetKind* AssetKind::Find(std::string_view files) {
  const auto* found =
      vorn::Find(All(), [&](const AssetKind* kind) { return kind->files == files; });
  return found ? *found : nullptr;
}

}  // namespace vorn
