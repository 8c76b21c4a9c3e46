/*
 * Runs the larger actions of the developers' menu, each a free function that reaches for the
 * client, the session, the shown world or the device at the moment it is called. The two entries
 * about a finished battle share one helper, and end quietly when it has no replay to give. Entries
 * that change something write straight into the live objects, such as the player's resources, the
 * tunables or the stored preferences. The visit to the player's own base is a coroutine, because
 * it has to wait for the server between its request and the change of scene.
 */
#include "devtools/tools/debug_menu_routines.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/environment/environment_values.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "devtools/tools/troop_battle_animation_tester.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/textures/texture.h"
#include "foundation/logging/logger.h"
#include "foundation/text/url_escape.h"
#include "model/chat/chats_manager.h"
#include "model/rewards/user_records.h"
#include "net/commands/chat/chat_commands.h"
#include "net/commands/contests/war_commands.h"
#include "net/commands/rewards/promo_codes.h"
#include "platform/application.h"
#include "records/config/game.h"
#include "records/config/meta.h"
#include "records/record.h"
#include "screens/battle/results/post_battle_manager.h"
#include "screens/player/account/profile_conflict_dialog.h"
#include "screens/shop/rewards/consolidated_reward_dialog.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/world/tile_world.h"
#include "ui/curtain/transition.h"
#include "ui/prompts/prompts_manager.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

// Null, and a line in the log, unless a battle has ended and its recording is there.
std::unique_ptr<ReplayWorldSetup> GetCurrentReplay() {
  TileWorld* world = PrimaryWorld();
  const BattleDirector* director = world ? world->BattleDirector() : nullptr;
  // Having no world, or a world without a director, counts as no finished battle, so `*world`
  // below is reached only when both are there.
  const bool isOver = director && director->Stage() == BattleDirectorStage::Finished;
  auto replay =
      isOver ? PostBattleManager::GetReplaySetup(*world, /*recordScreen=*/false) : nullptr;
  if (!replay) Logger::Info("No replay");
  return replay;
}

FrameRoutine VisitOwnBase() {
  // The player's own clide takes the rival's place, so the server is asked for his base as for
  // anybody else's.
  ScoutWarRivalCommand command(Online(), {.clide = User().clide});
  const VornServiceResult result = command.Execute();
  // The lock is taken before the wait and moved into the scene change below, so that one curtain
  // covers both the request and the loading.
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  co_await result.Wait();
  auto setup = command.MakeWorldSetup(result);
  if (!setup) {
    Logger::Warn("The server doesn't show the base.");
    co_return;
  }
  Scenes().GoToWorldSetup(std::move(setup), {}, std::move(curtain));
}

}  // namespace

// ---- Reports ----

void LogEnvironment() {
  const AppConfig& app = Client::Instance().app;
  std::string environments;
  for (const auto& environment : app.environments)
    environments += "\n" + veskel::ToJson(environment);
  Logger::Info("EnvConfigs:" + environments);
  Logger::InfoCh(LogChannels::Config, "Env Properties. Default env:", app.defaultEnvironment,
                 "Env Pref Env:", app.Environment(),
                 "Env Group:", Client::Instance().app.Selected().group);
  for (const config::ContestTemplate& contest : Config::Shared().contests) {
    for (const config::ContestStage& stage : contest.stages) {
      // Other stages are passed over, so a contest with no stage in progress leaves no line.
      if (stage.type != config::ContestStageType::ContestStageInProgress) continue;
      Logger::InfoCh(LogChannels::Config,
                     fmt::format("{}.{}.envDurationSeconds", contest.id, stage.id),
                     Resolve(stage.envDurationSeconds, 0));
    }
  }
  Service<VornDevice>().PrintSysInfo();
}

void LogFolder(const std::string& name, const std::filesystem::path& path) {
  std::string folders, files;
  // With an error code to fill, a folder that can't be opened doesn't throw: the iterator is then
  // the end, the loop has no rounds, and the warning follows an empty listing.
  std::error_code unreadable;
  // The conditional yields a reference to the list it has just put the label on, and the outer +=
  // adds the path to that same list. Folders therefore come before files in the log, whatever
  // order the iteration has.
  for (const auto& entry : std::filesystem::directory_iterator(path, unreadable)) {
    (entry.is_directory() ? folders += "  Dir:" : files += "  File:") +=
        entry.path().string() + "\n";
  }
  Logger::LogCh(LogChannels::Resource,
                fmt::format("Contents of {} ({})\n{}{}", name, path.string(), folders, files));
  if (unreadable) Logger::WarnCh(LogChannels::Resource, "It can't be read:", unreadable.message());
}

// ---- The battle that has just ended ----

void MailReplay() {
  const auto setup = GetCurrentReplay();
  if (!setup) return;
  commands::RespReplay replay;
  replay.battleResult = setup->Result();
  replay.troopLevels = setup->GetTroopLevelsTO();
  replay.powerCoreLevels = setup->GetPowerCoreLevelsTO();
  replay.villageLayout = setup->layout;
  const std::string json = veskel::ToJson(replay);
  // The whole JSON is logged before the link is opened, so it can be had even if no mail comes of
  // it.
  Logger::Log(json);
  Client::Instance().urlOpener.Open("mailto:" + Resolve(Config::Globals().feedbackEmail, "") + "?" +
                                    URLPart("subject=", "Saved Replay") + URLPart("&body=", json));
}

void ValidateBattle() {
  // A setup in hand also proves that PrimaryWorld() isn't null, which the dereference below relies
  // on.
  const auto setup = GetCurrentReplay();
  if (!setup) return;
  BattleValidator validator(Data(), {.appVersion = Client::Instance().app.appVersion});
  // There are three outcomes, so the optional must be tested before its value is: empty means that
  // no verdict could be given, and only then do true and false tell whether the endings match.
  const std::optional<bool> agree =
      validator.ReportResult(setup->Result(), PrimaryWorld()->Setup());
  if (!agree) {
    return Logger::Info(
        "Fought again, the battle seems to end the same way; it has no log to tell.");
  }
  Logger::Info(*agree ? "Fought again, the battle ends the same way."
                      : "Fought again, the battle ends otherwise.");
}

// ---- Of the session ----

void PlayTestDialogue() {
  PromptsManager* prompts = PromptsManager::Find();
  if (!prompts) return Logger::Warn("There are no prompts.");
  prompts->ClearSeenDialogues();
  // The clock's reading is part of the id, so presses at different times run under different ids.
  const config::DialogScript script{.id = fmt::format("dialog-test-{}", SceneClock().Time()),
                                    .dialogue = "dialog-camera-test-dont-translate"};
  if (!prompts->RunDialogDirect(script, [] {})) Logger::Warn("No dialogue can be shown now.");
}

void TestBattleAnimations() {
  if (!PrimaryWorld()) return Logger::Warn("No world is shown.");
  const config::CampaignLevel* level = Data().GetCampaignLevelById("troop-test");
  if (!level) return Logger::Warn("The config has no level \"troop-test\".");
  // This goes into the live tunables and isn't put back here, so it outlasts the battle that is
  // started below.
  Client::Instance().tunables.Battle_DefendersStartWithTechnique = false;
  Logger::Log("using level", level->id);
  auto setup = std::make_unique<CampaignWorldSetup>(Online().Host(), *level);
  setup->battleIntro = false;
  // The prototype is optional: on null the level is played without one.
  if (const auto* prototype = Config::Globals().fightSelfPrototypeConfig()) {
    Logger::Log("Loading prototype config", prototype->id);
    setup->SetPrototype(*prototype);
  }
  Scenes().GoToWorldSetup(std::move(setup));
  // The tester comes last, behind the early returns, so none is made when there is no world or no
  // level to show.
  TroopBattleAnimationTester::Create();
}

void ShowTestConflict() {
  using enum userservice::LoginBy;
  constexpr char kSomebodyElse[] = "5f6c1b1e-8d5a-4c1e-9a67-0f3b2d7e4a10";
  // One login belongs to the present player and the other to a foreign id, which is what makes it
  // a conflict. The assignment replaces whatever conflicts were listed before, and must precede
  // Show().
  Online().profileConflicts = {{.type = PELNO, .clide = User().clide},
                               {.type = GOOGLE_PLAY, .clide = kSomebodyElse}};
  ProfileConflictDialog::Show();
}

void RedeemFailingPromoCode() {
  // The answer comes after this function has returned, so its subscription is kept by the session,
  // under a type of its own.
  struct Redemption {
    Subscription reply;
  };
  Session::Instance().Keep<Redemption>().reply =
      PromoCodes::Redeem(Online(), "msvezujdis", [](RedeemPromoCodeResult result) {
        Logger::InfoCh(LogChannels::PromoCode, "The server's answer:", result);
      });
}

void ShowLatestGains() {
  const auto& attacks = User().Records().recentAttacks;
  std::vector<RewardData> gains;
  // back() on an empty list is undefined, hence the check. No attack at all and an attack that
  // taught nothing end in the same message.
  if (!attacks.empty()) {
    for (const auto& learnt : attacks.back().troopsExperienceEarned) {
      gains.push_back({.troopXp = learnt});
    }
  }
  if (gains.empty()) return Logger::Info("The troops have learnt nothing in the latest attack.");
  ConsolidatedRewardDialog::Show(std::move(gains));
}

void SendMassiveChat() {
  SendChatCommand::CreateAndEnqueue(
      Online(), std::string(100'000, '.'),
      Online().Context().Chat().GetScopeChannel(model::ChatTO::Scope::Global));
}

void ScoutSelf() {
  // The visit is suspended while it waits, so it is handed to the session's routines to be carried
  // on.
  Online().routines.Start(VisitOwnBase());
}

void MakeMeRich() {
  // A billion still fits into int32_t, which ends at about 2.147 billion.
  constexpr int32_t kRich = 1'000'000'000;
  if (!Online().Mocked()) return Logger::Warn("NICE TRY... you can't use it online.");
  StoredResources& resources = User().resources;
  // Walking the enum's listed members covers a new resource type without a change here.
  for (const auto& member : config::kResourceTypeType.members) {
    const auto type = static_cast<config::ResourceType>(member.value);
    // Read before Restore() overwrites it, as the listeners are told the gain as well as the new
    // amount: from 250 the gain is 999,999,750.
    const int32_t before = resources.Get(type);
    const config::Resource amount{.type = type, .amount = kRich};
    resources.Restore({&amount, 1});  // whatever his stores hold
    resources.changed.Raise(type, kRich, kRich - before);
  }
}

// ---- The device ----

void SetQuality(int32_t level) {
  // Levels from 2 up are drawn fine, 0 and 1 are not.
  constexpr int32_t kFine = 2;
  Service<VornDevice>().qualityLevel = level;
  Service<Drawing>().SetFine(level >= kFine);
}

void AddJunk16MbMem() {
  // At four bytes a pixel, 2048 * 2048 * 4 gives 16,777,216 bytes, the 16 MB of the name.
  constexpr int kSide = 2048;
  auto texture = std::make_unique<Texture>(Image(kSide, kSide));
  // The id has to be made before the move below, which leaves the pointer null. The address
  // differs from that of every texture still held, so repeated presses add up instead of meeting
  // under one id.
  const std::string id = fmt::format("memtest_{}", fmt::ptr(texture.get()));
  Service<ResourceLoader>().Pool().Retain(id, std::move(texture));
  Logger::Info("Adding junk memory of 16mb, pool id: " + id);
}

void ClearPreferences() {
  Machine& machine = Client::Instance().machine;
  machine.preferences.Clear();
  machine.identity.Clear();
  Logger::Info("Every stored preference is gone.");
}

void StartNewAccount() {
  // The session is only stopped: whatever still shows it goes with the restart.
  if (Session* session = Session::Find()) {
    session->Stop();  // which keeps the player once more
    // It has to follow Stop(), which would otherwise write the deleted profile anew.
    UserProfile::Delete(session->Online().Context());
  }
  Client& client = Client::Instance();
  client.settings.registrationTimestamp.Set(0);
  client.process.authSettings.Clear();
  // The restart comes last, so that start-up already finds the login cleared.
  Service<Application>().restart();
}

}  // namespace vorn
