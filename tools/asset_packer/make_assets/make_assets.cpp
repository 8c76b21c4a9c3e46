/*
 * Fills the assets folder from the sources: plain files are linked, while sounds, speech and
 * atlases are first made from their recipes. What is made stays in the `made` folder under a
 * digest of its name and sources, so that the next run can link it again without the work. Run
 * goes through a fixed order: it makes and links, then deletes what this run didn't put into the
 * assets, then what it didn't use of the made folders. The returned digest covers the sources and
 * copies, and with it come the names of what was made anew.
 */
#include "asset_packer/make_assets/make_assets.h"

#include <set>

#include "asset_packer/make_assets/asset_list.h"
#include "asset_packer/make_assets/atlas_packer.h"
#include "asset_packer/make_assets/output_folder.h"
#include "asset_packer/make_assets/sound_recipe.h"
#include "asset_packer/make_assets/speech.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

namespace fs = std::filesystem;

constexpr int kHighTexelsPerUnit = 4;
constexpr int kLowTexelsPerUnit = 2;
constexpr std::string_view kLinksFolder = "Managed";  // the second step fills it

class Maker {
 public:
  Maker(const AssetList& list, const MakeFolders& folders)
      : list_(list), folders_(folders), assets_(folders.assets) {}

  MadeAssets Run() {
    Files all;
    std::map<std::string, Files> atlases;
    for (const std::string& file : FilesBelow(folders_.sources)) {
      const fs::path path(file);
      // Notes are no assets, and changing one leaves the digest as it was.
      if (path.extension() == ".md") continue;
      const std::string& bytes = all[file] = ReadFile(folders_.sources / file);
      if (path.extension() == ".svg") {
        // The folder gives the atlas its name: "ui/sprites/button.svg" is the sprite "button" of
        // "ui/sprites". An atlas needs its whole folder, so packing waits until the walk is over.
        atlases[path.parent_path()][path.stem()] = bytes;
      } else if (path.extension() == ".sox") {
        AddSound(file, bytes);
      } else if (path.extension() == ".say") {
        AddSpeech(file, bytes);
      } else {
        assets_.Link(file, folders_.sources / file);
      }
    }
    for (const auto& [name, sprites] : atlases) AddAtlas(name, sprites);
    for (const auto& [file, from] : list_.copies) {
      // Copies come from outside the walk and are entered in `all` too, so a change to one changes
      // the digest.
      assets_.Write(file, all[file] = ReadFile(from));
    }

    // This has to follow the last link and write, since it removes whatever hasn't been put there
    // by then.
    assets_.DeleteTheRest(kLinksFolder);
    for (const auto& entry : fs::directory_iterator(folders_.made)) {
      // Folders of older sources go, and so does the scratch folder, which is not in used_.
      if (!used_.contains(entry.path())) fs::remove_all(entry.path());
    }
    return {DigestOf(all), remade_};
  }

 private:
  // `make` gives the files that come of `sources`, unless they are there from last time.
  template <class Make>
  void AddMade(const std::string& name, Files sources, Make make) {
    // The name is part of the digest because both variants of an atlas have the same sources;
    // without it the low one would find the folder of the high one and not be made.
    sources.emplace("", name);
    const fs::path folder = folders_.made / DigestOf(sources);
    used_.insert(folder);
    if (!fs::exists(folder)) {
      // Renamed when it is whole, since a build may be interrupted.
      const fs::path unfinished = folders_.made / "unfinished";
      // Clears what an interrupted run may have left, so that its files don't end up in the
      // finished folder.
      fs::remove_all(unfinished);
      for (const auto& [file, bytes] : make()) Folder(unfinished).Write(file, bytes);
      fs::rename(unfinished, folder);
      remade_.push_back(name);
    }
    // Done for kept folders as well, or DeleteTheRest would remove their files from the assets.
    for (const std::string& file : FilesBelow(folder)) assets_.Link(file, folder / file);
  }

  void AddSound(const std::string& file, const std::string& recipe) {
    const std::string name = AssetNameOf(file);
    AddMade(name, {{file, recipe}}, [&] {
      return Files{{name + ".wav", MakeSound(recipe, file, folders_.made / "scratch")}};
    });
  }

  void AddSpeech(const std::string& file, const std::string& script) {
    const std::string name = AssetNameOf(file);
    AddMade(name, {{file, script}}, [&] {
      Files sounds;
      for (auto& [line, sound] : MakeSpeech(script, file, folders_.made / "scratch")) {
        // One script gives several sounds, each in a folder named after the script.
        sounds.emplace(name + "/" + line + ".wav", std::move(sound));
      }
      return sounds;
    });
  }

  void AddAtlas(const std::string& name, const Files& sprites) {
    // "ui/sprites" gives "ui/sprites.xml" with "ui/sprites_sheet.png", and for weak devices
    // "ui/sprites.low.xml" with "ui/sprites_sheet.low.png". Both descriptions name the texture
    // without ".low".
    const std::string sheet = name + std::string(kSheetSuffix);
    const auto add = [&](const std::string& variant, int texelsPerUnit) {
      AddMade(name + variant, sprites, [&] {
        std::vector<SvgFile> files;
        for (const auto& [sprite, text] : sprites) files.push_back({sprite, text});
        PackedAtlas atlas;
        At({name}, [&] { atlas = PackAtlas(files, sheet, texelsPerUnit); });
        return Files{{name + variant + ".xml", atlas.xml}, {sheet + variant + ".png", atlas.png}};
      });
    };
    add("", kHighTexelsPerUnit);
    const AssetPlace& place = list_.PlaceOf(name + ".xml");
    // The low variant is made only for bundles with variants and for what is built in.
    if (place.variants || place.kind == AssetPlace::Kind::kBuiltIn) {
      add(std::string(kLowSuffix), kLowTexelsPerUnit);
    }
  }

  const AssetList& list_;
  const MakeFolders& folders_;
  OutputFolder assets_;
  std::set<fs::path> used_;
  std::vector<std::string> remade_;
};

}  // namespace

MadeAssets MakeAssets(const AssetList& list, const MakeFolders& folders) {
  // Run lists this folder at its end, which would throw if it didn't exist.
  fs::create_directories(folders.made);
  return Maker(list, folders).Run();
}

}  // namespace vorn
