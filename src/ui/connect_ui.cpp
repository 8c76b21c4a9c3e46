/*
 * Fills in the ports through which the loader and the session reach the screens, so that they can
 * show a curtain or ask about dialogs. The ports hold callables, which look up the present state
 * at each call. ConnectCurtainToLoads() needs only the loader service; ConnectUi() needs a
 * session, which it also gives the managers to keep.
 */
#include "ui/connect_ui.h"

#include <fmt/format.h>

#include "foundation/text/lang.h"
#include "ui/curtain/transition.h"
#include "ui/dialog_player_ui.h"
#include "ui/dialogs/root_ui.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/presentations/persistent_presentation_factory.h"
#include "ui/prompts/prompts_manager.h"

namespace vorn {
namespace {

auto CurtainOf(TransitionType type) {
  // Nothing is shown until the port is called. Each call shows the curtain and hands the caller a
  // lock of its own. `type` is captured by value, since the callable outlives this function.
  return [type] { return std::make_unique<Transition::Lock>(Transition::Show(type)); };
}

std::string DescribeCurtain() {
  if (!Transition::Transitioning()) return {};
  // Find() is dereferenced only after the check above has found a transition under way.
  return fmt::format("{}_{}", Transition::Find()->Object().name, Name(Transition::State()));
}

}  // namespace

void ConnectCurtainToLoads() {
  LoaderPorts& ports = Service<ResourceLoader>().ports;
  ports.showQuickLoadCurtain = CurtainOf(TransitionType::QuickLoad);
  ports.showLoadingCurtain = CurtainOf(TransitionType::Default);
  ports.showCurtainProgress = [](std::string_view textKey, float progress) {
    Transition::SetText(Lang::Tran(textKey));
    Transition::SetProgress(progress);
  };
}

void ConnectUi(Session& session) {
  SessionPorts& ports = session.ports;
  // The root is looked up at each call, and while there is none the answer is simply false.
  ports.hasDialog = [] { return RootUI::Find() && RootUI::Find()->HasDialog(); };
  ports.hasBlockingDialog = [] { return RootUI::Find() && RootUI::Find()->HasBlockingDialog(); };
  ports.curtainCovers = [] {
    // A curtain that is fading out is still transitioning, but no longer counts as covering.
    return Transition::Transitioning() && Transition::State() != TransitionState::FadingOut;
  };
  ports.describeCurtain = DescribeCurtain;

  OnlineState& online = session.Online();
  online.ports.travellingOrTransitioning = Transition::Transitioning;  // the travel knows more
  online.ports.showQuickLoadCurtain = CurtainOf(TransitionType::QuickLoad);
  online.ports.whenCurtainReleased = Transition::WhenReleased;
  online.Context().ports.ui = std::make_unique<DialogPlayerUi>(session);

  session.Keep<HighlightsManager>(session);
  session.Keep<PromptsManager>(session);
  session.Keep<PersistentPresentationFactory>(online.Context());
}

}  // namespace vorn
