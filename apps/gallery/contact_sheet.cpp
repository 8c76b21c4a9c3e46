/*
 * Gathers the PNG files at any depth below a folder and tiles them, shrunk, onto numbered sheets
 * of up to nine. The paths are collected and sorted first; each sheet then takes the next ones
 * from the front, so only one decoded picture is needed at a time. An absent folder, or one
 * without pictures, gives no sheet.
 */
#include "gallery/contact_sheet.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/drawing/textures/image_file.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

constexpr int kColumns = 3, kRows = 3;
constexpr int kCellWidth = 640, kCellHeight = 360, kGap = 8;  // [pixels]

// Each pixel is the mean of those that it stands for.
void DrawShrunk(const Image& picture, Image& sheet, int left, int bottom) {
  // Both divisions round up, so the larger result fits the cell both ways: 1280x720 gives 2, while
  // 1600x720 gives 3 and fills 533x240, dropping the pixel column left over.
  const int by = std::max((picture.width + kCellWidth - 1) / kCellWidth,
                          (picture.height + kCellHeight - 1) / kCellHeight);
  for (int y = 0; y < picture.height / by; ++y) {
    for (int x = 0; x < picture.width / by; ++x) {
      for (int channel = 0; channel < 3; ++channel) {
        int sum = 0;
        for (int i = 0; i < by * by; ++i) {
          sum += picture.PixelBytes(x * by + i % by, y * by + i / by)[channel];
        }
        sheet.PixelBytes(left + x, bottom + y)[channel] = static_cast<uint8_t>(sum / (by * by));
      }
    }
  }
}

}  // namespace

void WriteContactSheets(const std::filesystem::path& folder) {
  if (!std::filesystem::exists(folder)) return;
  std::set<std::filesystem::path> waiting;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() == ".png") waiting.insert(file.path().lexically_relative(folder));
  }
  for (int number = 1; !waiting.empty(); ++number) {
    const int count = std::min<int>(waiting.size(), kColumns * kRows);
    const int rows = (count + kColumns - 1) / kColumns;
    // The last sheet is trimmed to what it holds: 5 pictures make 2 rows, 1936x728, without a gap
    // at the edges.
    Image sheet(std::min(count, kColumns) * (kCellWidth + kGap) - kGap,
                rows * (kCellHeight + kGap) - kGap, PixelFormat::kRgb);
    for (int i = 0; i < count; ++i) {
      const std::string name = waiting.extract(waiting.begin()).value();
      // Offsets count from the bottom, so the first row gets the greatest: of 5 pictures, the
      // first starts at 368 and the fourth at 0.
      DrawShrunk(DecodeImage(Folder(folder).ReadRequired(name)), sheet,
                 i % kColumns * (kCellWidth + kGap),
                 (rows - 1 - i / kColumns) * (kCellHeight + kGap));
    }
    Folder(folder.parent_path())
        .Write(fmt::format("{}-{}.png", folder.filename().string(), number), EncodePng(sheet));
  }
}

}  // namespace vorn
