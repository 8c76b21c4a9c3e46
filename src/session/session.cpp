/*
 * Ties the online state, the downloads, the script runner and the client context into one object
 * and passes frames, pauses and the stop on to them. Begin creates it and records it in a service,
 * through which Find and the short global functions reach it. OnCreated plugs session-aware hosts
 * into the online state, and the destructor swaps them for plain ones before the session's members
 * go. Stopping and destroying are separate steps: a stopped session can still be found and read.
 */
#include "session/session.h"

#include <stdexcept>

#include "content/config/cms_downloader.h"
#include "content/loading/online_loads.h"
#include "content/sound/player_sounds.h"
#include "model/context/model_ports.h"
#include "session/actions/world_actions.h"
#include "session/client.h"
#include "session/session_battle_host.h"
#include "session/session_player_ui.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/host/world_presenter.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

constexpr char kSessionObject[] = "Session";

struct CurrentSession {
  Handle<Session> session;
};

}  // namespace

Session& Session::Begin() {
  // Looks for the scene object and not for Find(), which is null right after Destroy while the old
  // object still lasts until the frame's end.
  if (Scene::Current().FindObject(kSessionObject)) {
    throw std::logic_error("The last session has not ended yet.");
  }
  SceneObject& object = SceneObject::Create(kSessionObject);
  object.survivesSceneLoads = true;
  return object.Add<Session>(
      [](Session& session) { Service<CurrentSession>().session = &session; });
}

Session* Session::Find() {
  return Service<CurrentSession>().session;
}

Session& Session::Instance() {
  if (Session* session = Find()) return *session;
  throw std::logic_error("There is no session.");
}

Session::Session()
    : online_(std::make_unique<OnlineState>(Client::Instance().process)),
      downloader_(std::make_unique<CMSDownloader>(*online_)),
      sounds_(std::make_unique<PlayerSounds>(online_->Context())),
      loads_(ConnectLoads(*online_)),
      context_(std::make_unique<SessionClientContext>(*this)) {}

Session::~Session() {
  // The entry leaves the list before its object is destroyed. With A, B and C kept in that order,
  // C ends first and can still get A and B, but no longer itself.
  while (!kept_.empty()) {
    const std::shared_ptr<void> last = std::move(kept_.back().second);  // may ask for the others
    kept_.pop_back();
  }
  // The player's worlds still use these ports as they end, when the rest of the session is gone.
  online_->Host().SetBattle(std::make_unique<BattleHost>());
  online_->Host().SetPresenter(std::make_unique<WorldPresenter>());
  online_->Context().ports.ui = std::make_unique<PlayerUi>();
  // online_ is declared before context_ and so outlives it; without this it would be left pointing
  // at a destroyed context.
  online_->Context().SetClientContext(nullptr);
}

void Session::OnCreated() {
  online_->Host().SetBattle(std::make_unique<SessionBattleHost>(*this));
  RegisterWorldActions(actions_, online_->Host());
  online_->Context().ports.ui = std::make_unique<SessionPlayerUi>(*this);
  online_->ports.requestCMSUpdate = [this](ConfigHandleBase& handle, const std::string& version,
                                           const std::string& baseUrl, auto done) {
    downloader_->RequestCMSUpdate(handle, version, baseUrl, std::move(done));
  };
  Listen(context_->evaluated, [this](const StoredActions*) {
    if (TileWorld* world = online_->Host().primary) world->Triggers().OnContextEvaluated();
  });
}

// Matches the exact type given to Keep, which makes the cast in Get valid. Asking for a base class
// of a kept object finds nothing.
void* Session::FindKept(std::type_index type) const {
  for (const auto& [keptType, kept] : kept_) {
    if (keptType == type) return kept.get();
  }
  return nullptr;
}

void Session::SkipTutorial() {
  const config::ActionGroup* group = Data().GetActionGroupById("0-fake-tutorial-finished");
  if (!group) return;
  for (const config::ActionItem& item : group->actionItems) actions_.Run(item.actions);
}

void Session::OnFrame() {
  if (IsStopped()) return;
  updating.Raise();
  context_->Update();
  online_->Update();
}

void Session::Pause() {
  if (online_->HasProfile()) saving.Raise();
  online_->Pause();
}

void Session::Stop() {
  // Destroy stops the session, and OnDestroyed does so again, so the second call must not raise
  // the events once more.
  if (IsStopped()) return;
  stopping.Raise();
  online_->Stop();
  downloader_->Stop();
  if (online_->HasProfile()) saving.Raise();
  StopRoutines();
  actions_.Stop();
  stopped.Raise();
}

void Session::Destroy() {
  Stop();
  // Leaves the entry alone if it no longer names this session.
  if (Find() == this) Service<CurrentSession>().session = nullptr;
  Object().Destroy();
}

const GameData& Data() {
  return Config::Shared();
}

TileWorld* PrimaryWorld() {
  const Session* session = Session::Find();
  return session ? session->Online().Host().primary : nullptr;
}

}  // namespace vorn
