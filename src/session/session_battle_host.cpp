#include "session/session_battle_host.h"

#include <memory>
#include <utility>

#include "sim/world/tile_world.h"

namespace vorn {

// The dialogue may outlast the world that waits for its end.
bool SessionBattleHost::RunDialogDirect(const config::DialogScript& dialogue,
                                        std::function<void()> done) {
  struct Waiting {
    std::function<void()> done;
    Subscription onWorldEnding;
  };
  const auto waiting = std::make_shared<Waiting>(Waiting{std::move(done)});
  if (TileWorld* world = session_.Online().Host().primary) {
    waiting->onWorldEnding = world->ending.Subscribe([&done = waiting->done] { done = nullptr; });
  }
  return session_.ports.showDialogue(dialogue, [waiting] {
    if (waiting->done) waiting->done();
  });
}

// The session's scripts know only the world on the screen.
void SessionBattleHost::RunActions(WorldHost& host, TileWorld* world, ActionList actions) {
  if (world && world != host.primary) return OnlineBattleHost::RunActions(host, world, actions);
  session_.Actions().Run(actions);
}

}  // namespace vorn
