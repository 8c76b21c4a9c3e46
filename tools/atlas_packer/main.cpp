// Packs the SVG files of the folder SOURCES/NAME into the assets NAME and NAME_sheet below OUTPUT.
#include <string>

#include "atlas_packer.h"
#include "command_line.h"
#include "system/files/folder.h"

int main(int argc, char** argv) {
  using namespace vorn;
  CLI::App app("Packs a folder of SVG files into an atlas.");
  std::string sources, output, name;
  // Each unit of the drawings gets this many texels unless the option says otherwise, so a drawing
  // 16 units wide takes 64.
  int texelsPerUnit = 4;
  app.add_option("SOURCES", sources)->required();
  app.add_option("OUTPUT", output)->required();
  app.add_option("NAME", name)->required();
  app.add_option("--texels-per-unit", texelsPerUnit)->check(CLI::Range(1, 8));
  return RunProgram("atlas_packer", app, argc, argv, [&] {
    const Folder folder = Folder(sources).Below(name);
    std::vector<SvgFile> files;
    // Files of other kinds may lie in the folder and are passed over. The stem becomes the
    // picture's name: gear.svg goes in as gear.
    for (const std::filesystem::path file : folder.Names()) {
      if (file.extension() != ".svg") continue;
      files.push_back({file.stem(), folder.ReadRequired(file.string())});
    }
    // The atlas is complete before either file is written, so a failure to pack leaves the earlier
    // pair as it was.
    const PackedAtlas atlas = PackAtlas(files, name + "_sheet", texelsPerUnit);
    Folder(output).Write(name + "_sheet.png", atlas.png);
    Folder(output).Write(name + ".xml", atlas.xml);
    return 0;
  });
}
