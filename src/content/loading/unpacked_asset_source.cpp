#include "content/loading/unpacked_asset_source.h"

#include <fmt/format.h>

#include <filesystem>

#include "content/bundles/resource_link.h"
#include "content/loading/resource_loader.h"
#include "records/config/values.h"

namespace vorn {

std::optional<std::string> UnpackedAssetSource::Read(std::string_view file) const {
  const std::filesystem::path path = file;
  if (!file.starts_with(kManagedPath) || path.extension() != ".xml") return folder_.Read(file);

  const config::MavelAsset* record = ResourceLoader::FindRecord(path.stem().string());
  if (!record) return std::nullopt;
  return LinkTo(std::filesystem::path(record->path).replace_extension(),
                path.parent_path().filename() == "low");
}

std::string UnpackedAssetSource::LinkTo(const std::string& name, bool low) const {
  const std::filesystem::path path = name;
  const std::string atlas = path.parent_path(), sprite = path.filename();
  if (folder_.Read(atlas + ".xml").value_or("").find("<atlas ") != std::string::npos) {
    return fmt::format(R"(<link resource="{}" sprite="{}"/>)", atlas, sprite);
  }
  const bool plainer = low && folder_.Read(name + ".low.xml");
  return fmt::format(R"(<link resource="{}{}"/>)", name, plainer ? ".low" : "");
}

}  // namespace vorn
