// The tunables of a game's package. It sets some otherwise than the code does, in its resource
// "tunables": a JSON object by their names, which may have comments.
#pragma once

namespace vorn {

class Folder;
class Preferences;
struct GameFeatures;

// Throws for a name that is no tunable, and for a value of another type.
GameFeatures PackagedTunables(const Folder& packagedResources);
// With what the developer has changed on this device, but nothing that a session has.
GameFeatures KeptTunables(const Folder& packagedResources, const Preferences& preferences);

}  // namespace vorn
