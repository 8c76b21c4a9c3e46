// The tunables that a game's package sets otherwise than the code does: its resource "tunables", a
// JSON object by their names, which may have comments.
#pragma once

namespace vorn {

class Folder;
struct GameFeatures;

// Throws for a name that is no tunable, and for a value of another type.
void ApplyPackagedTunables(GameFeatures& features, const Folder& packagedResources);

}  // namespace vorn
