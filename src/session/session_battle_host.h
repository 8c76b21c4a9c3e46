// Lets worlds tell the session where the player is, and run their scripts there.
#pragma once

#include "engine/scene/scene.h"
#include "model/profile/player_name.h"
#include "net/actions/online_battle_host.h"
#include "session/diagnostics/vorn_logging.h"
#include "session/session.h"

namespace vorn {

// Forwards the calls of the worlds to the session's context, ports and script runner, or to the
// scene's services. It keeps a plain reference to the session, which is why the session's
// destructor puts another host in its place.
class SessionBattleHost : public OnlineBattleHost {
 public:
  explicit SessionBattleHost(Session& session)
      : OnlineBattleHost(session.Online()), session_(session) {}

  void SetLastBattleId(const std::string& id) override {
    Service<VornLogging>().SetLastBattleId(id);
  }

  void PushContext(const config::ClientContext& context) override {
    session_.Context().PushContext(context);
  }
  void RemoveContext(const config::ClientContext& context) override {
    session_.Context().RemoveContext(context);
  }
  void InvalidateContext() override { session_.Context().InvalidateContext(); }

  std::string MakePlayerName() override { return MakeName(Scene::Current().chance); }

  // Judged by the curtain's description: an empty one means there is no curtain. With the default
  // port, which returns an empty string, the answer is therefore true.
  bool IsCurtainFadedOut() const override { return session_.ports.describeCurtain().empty(); }
  bool RunDialogDirect(const config::DialogScript& dialogue, std::function<void()> done) override;
  void RunActions(WorldHost& host, TileWorld* world, ActionList actions) override;

 private:
  Session& session_;
};

}  // namespace vorn
