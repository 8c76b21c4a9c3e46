// The channels that group log messages by subsystem. Other words may be used as well.
#pragma once

#include <string_view>

namespace vorn::LogChannels {

// Gives log messages the channel texts that LogEntry stores and prints. WriteFull shows them in
// capitals and Collate ignores case when it picks out a channel, but IsDuplicateOf compares them
// exactly. Two spellings of one channel therefore look alike in the log and still do not count as
// repeats of each other.
inline constexpr std::string_view Config = "config";
inline constexpr std::string_view UI = "UI";
inline constexpr std::string_view Comms = "comms";
// Mixed case is lost in a full log line, where this appears as COMMQ.
inline constexpr std::string_view CommsQueue = "commQ";
inline constexpr std::string_view TileWorld = "tileworld";
inline constexpr std::string_view Resource = "resource";
inline constexpr std::string_view Persistence = "persist";
inline constexpr std::string_view Audio = "audio";
inline constexpr std::string_view Analytics = "analytics";
inline constexpr std::string_view Alliance = "alliance";
inline constexpr std::string_view Notification = "notification";
inline constexpr std::string_view Reward = "reward";
inline constexpr std::string_view Asset = "asset";
inline constexpr std::string_view Contests = "contests";
inline constexpr std::string_view Actions = "actions";
inline constexpr std::string_view Newsfeed = "newsfeed";
inline constexpr std::string_view Plugins = "plugins";
inline constexpr std::string_view Tooltips = "tooltips";
inline constexpr std::string_view Prompts = "prompts";
inline constexpr std::string_view Particles = "particles";
inline constexpr std::string_view Social = "social";
inline constexpr std::string_view IAP = "iap";
// The text differs from the constant's name, so a search of the log has to be for "timeline".
inline constexpr std::string_view IAPTimeline = "timeline";
inline constexpr std::string_view LocalisationAudit = "loc_audit";
// Collate compares whole texts, so a report on "loc" leaves out of its channel section what was
// logged to "loc_audit".
inline constexpr std::string_view Localisation = "loc";
inline constexpr std::string_view BattleValidator = "batval";
inline constexpr std::string_view Troops = "troops";
inline constexpr std::string_view Network = "net";
inline constexpr std::string_view Animation = "anim";
inline constexpr std::string_view Loading = "load";
inline constexpr std::string_view Attribution = "attribution";
inline constexpr std::string_view PromoCode = "promoCode";
inline constexpr std::string_view Pooling = "pools";
inline constexpr std::string_view LiveEvents = "liveevent";
inline constexpr std::string_view Combiners = "combiners";
inline constexpr std::string_view ScreenRecording = "screenrecording";
inline constexpr std::string_view Memory = "memory";
inline constexpr std::string_view PowerCores = "powercores";
inline constexpr std::string_view Collections = "collections";
inline constexpr std::string_view Health = "Health";

}  // namespace vorn::LogChannels
