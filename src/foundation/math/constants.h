// Fixed values that many parts of the game share.
#pragma once

#include <cstdint>
#include <string_view>

#include "foundation/math/vector3.h"

namespace vorn::Constants {

// The battle simulation.
inline constexpr int32_t BATTLE_ENGINE_VERSION = 40;
inline constexpr float WORLD_DELTA_TIME = 0.1f;      // [s] in a tick
inline constexpr float ONE_OVER_DELTA_TIME = 10.0f;  // ticks in a second
inline constexpr int32_t TROOP_DEPLOY_BOUND_BOUND = 8;
inline constexpr int32_t WorldBoundInvalidMoveTiles = 5;  // no moves this close to the world's edge

// The id of the hidden parts that a large wall is made of. They count as walls.
inline constexpr std::string_view WALL_SLAVE_ID = "***LargeWallSlave***";

// Factions. Texts of one faction have its suffix behind their key.
inline constexpr std::string_view FACTION_LUMARCH_ID = "lumarch";
inline constexpr std::string_view FACTION_VORTHANE_ID = "vorthane";
inline constexpr std::string_view FACTION_RAIDS_ID = "raid";
inline constexpr std::string_view FACTION_LUMARCH_SUFFIX = "_L";
inline constexpr std::string_view FACTION_VORTHANE_SUFFIX = "_V";
inline constexpr std::string_view FACTION_PROFILE_FACTION = "profileFaction";  // the player's own
inline constexpr std::string_view FACTION_ANY_FACTION = "any";

inline constexpr std::string_view CANVAS_HOME_ID = "home";
inline constexpr std::string_view CANVAS_PVP_ID = "pvp";
inline constexpr std::string_view CANVAS_PVE_ID = "pve-snow";

// Who takes part in a fake war. Players have a number behind their id.
inline constexpr std::string_view FAKE_WAR_RIVAL_ID = "warrival";
inline constexpr std::string_view FAKE_WAR_FRIEND_PLAYER_CLIDE = "myfriend";
inline constexpr std::string_view FAKE_WAR_RIVAL_PLAYER_CLIDE = "myenemy";

// What is drawn, and where.
inline constexpr int32_t DEFAULT_LAYER = 0;
inline constexpr int32_t BACKGROUND_LAYER = 9;
inline constexpr int32_t FOREGROUND_LAYER = 10;
inline constexpr int32_t MAX_TEXTURE_SIZE = 4096;
inline constexpr Vector3 OFFSCREEN_LOCATION{-9000, 9000, -9000};  // where unused views are parked

// Packaged resources.
inline constexpr std::string_view RESOURCES_FALLBACK_SPRITE_PATH = "fallbacks/defaultSprite";
inline constexpr std::string_view RESOURCES_LOW_LOD_PREFIX = "_low";  // before the extension
inline constexpr std::string_view RESOURCES_BUNDLE_COMMON = "common";

// Switches, stored preferences and marks.
inline constexpr std::string_view TUTORIAL_SKIP_SPACEBRIDGE_SWITCH = "tutorial-noAutoSpaceBridge";
inline constexpr std::string_view APP_VERSION_PREF = "AppVersionPref";
inline constexpr std::string_view AUTOGENERATE_TEXT_PREFIX = "autogenerate";

}  // namespace vorn::Constants
