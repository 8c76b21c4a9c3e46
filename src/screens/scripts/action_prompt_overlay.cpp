/*
 * Shows a script's prompt: its texts, perhaps a speaker in 3D, and a tap that leads on. Create
 * only stores the action; OnFirstFrame connects taps and speaker, and Populate fills the prompt,
 * again for each action that takes it over. The script goes on through sequence_, which is emptied
 * before it is called so that each step is taken once, either at the end of Populate or on a tap.
 * At the end Close leads through the fade-out to OnFadedOut, which destroys the prompt and runs
 * what the action lists for that moment.
 */
#include "screens/scripts/action_prompt_overlay.h"

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/text/typewriter.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_member.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/player_name.h"
#include "model/requirements/requirements.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "screens/shared/slides/tutorial_slide_panel.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "ui/buttons/button_symbol_message.h"
#include "ui/dialogs/root_ui.h"
#include "ui/symbols/faction_specific_component.h"
#include "view/effects/material_utils.h"
#include "view/troops/attachment_view_component.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

constexpr int32_t kNoPromptError = 27;
constexpr char kHologramSound[] = "hologram";
constexpr Color kBehind{0.68f, 0.68f, 0.68f};  // a speaker who is silent

std::string TranslateForPlayer(std::string_view key) {
  // Without a profile there is nobody to name, so the key is translated without replacements. The
  // names of alliance and role are filled in only for a member.
  if (!Session::HasProfile()) return Lang::Tran(key);
  const UserProfile& user = User();
  const std::string name = ShownName(user.Name());
  std::vector<Replacement> replacements = {{"playerName", name}};
  std::string role;
  if (const AllianceMember* member = user.AllianceMembership()) {
    role = GetLocalisedRoleSingular(Data(), member->Role(), user.IsFemale());
    replacements.push_back({"allianceName", user.GetAlliance()->Name()});
    replacements.push_back({"roleName", role});
  }
  return Lang::Tran(key, replacements);
}

}  // namespace

ActionPromptOverlay* ActionPromptOverlay::Create(const config::PromptAction& action,
                                                 const SequencePtr& sequence,
                                                 bool isLineOfDialogue) {
  const auto* prefab = Service<ResourceLoader>().Load<ObjectTemplate>(action.prefab());
  if (!prefab) return nullptr;
  SceneObject& object = RootUI::Instance().Add(*prefab);
  auto* overlay = object.Get<ActionPromptOverlay>();
  // By now the object is part of the interface, so it has to be destroyed before null is returned.
  if (!overlay) {
    Logger::ErrorCh(
        LogChannels::Actions, kNoPromptError,
        "Prompt action prefab does not have ActionPromptOverlay component for:", action.prefab_id);
    object.Destroy();
    return nullptr;
  }
  // OnFirstFrame reads these, so they are set here and nothing is shown yet.
  overlay->action_ = action;
  overlay->sequence_ = sequence;
  overlay->isLineOfDialogue_ = isLineOfDialogue;
  return overlay;
}

void ActionPromptOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  // Only the labels are required. The other parts may be missing from a prefab, so code that uses
  // them must allow for null.
  settings.Require("labels", labels_);
  settings.Add("offsetContainer", offsetContainer_);
  settings.Add("clampScreen", clampScreen_);
  settings.Add("tapToContinue", tapToContinue_);
  settings.Add("darkBackground", darkBackground_);
  settings.Add("textPanels", textPanels_);
  settings.Add("contentContainer", contentContainer_);
  settings.Add("cameraWidget", cameraWidget_);
  settings.Add("factionSpecific", factionSpecific_);
  settings.Add("fadeOutClip", fadeOutClip_);
  settings.Add("startSound", startSound_);
  settings.Add("loopSound", loopSound_);
  settings.Add("mayUseTypewriterEffect", mayUseTypewriterEffect_);
  settings.Add("emphasisReplacement", emphasisReplacement_);
  // The fade-out clip has to call this action when it ends, as PerformClose calls OnFadedOut
  // itself only if no clip plays.
  settings.Action("OnFadedOut", this, &ActionPromptOverlay::OnFadedOut);
}

void ActionPromptOverlay::OnFirstFrame() {
  startTime_ = Online().Context().Now();
  SceneObjectUtils::SetActiveIfExists(darkBackground_, action_.tappable);
  if (action_.tappable) {
    // Without a dark background the prompt's own object takes the taps.
    SceneObject& screen = darkBackground_ ? darkBackground_->Object() : Object();
    screen.GetOrAdd<ButtonSymbolMessage>().pressed.Add(*this, [this](bool down) {
      if (down) HandleClickedBackground();
    });
    LockVeil(darkBackground_ != nullptr);
  }
  // Connected before Populate, which asks the widget for the model that this listener dresses.
  if (cameraWidget_) {
    Listen(cameraWidget_->modelShown, [this](SceneObject& model) { DressSpeaker(model); });
  }
  PlayStartSound();
  Populate();
}

// A prompt brings its own veil in the place of that behind the dialogs, and gives it back.
void ActionPromptOverlay::LockVeil(bool locked) {
  // Nothing happens unless the state changes, so one lock is matched by one release.
  if (std::exchange(locksVeil_, locked) == locked) return;
  const RootUI* ui = RootUI::Find();
  // On release the second argument is true only if a dialog is still open.
  if (ui) RootUI::Instance().SetBackgroundLock(locked, locked || ui->GetCurrentDialog());
}

bool ActionPromptOverlay::GetsClosedByContextInvalidation() const {
  // An invalidation at the very moment of the start counts too: with a start at 100, one at 100
  // closes the prompt and one at 99 does not.
  return startTime_ <= Session::Instance().Context().LastInvalidatedAt();
}

// ---- What it shows ----

bool ActionPromptOverlay::TryRepopulate(const config::BaseAction& action,
                                        const SequencePtr& sequence) {
  const auto* prompt = veskel::As<config::PromptAction>(&action);
  // Taps and veil are set up once, in OnFirstFrame, so an action that differs in `tappable` needs
  // a new prompt, as does one with another prefab or one that comes when this prompt is closing.
  if (closed_ || !prompt || prompt->prefab_id != action_.prefab_id ||
      prompt->tappable != action_.tappable) {
    return false;
  }
  action_ = *prompt;
  sequence_ = sequence;
  Populate();
  return true;
}

// Runs again on a prompt that already shows something, so its steps have to replace what the last
// action left.
void ActionPromptOverlay::Populate() {
  Place();
  ShowTexts();
  if (factionSpecific_) factionSpecific_->SetForFaction(ResolveFaction(action_.faction()));
  if (action_.speakingRemotely) loopSound_ = kHologramSound;
  // A prompt that is taken over may still be playing its loop, which must not start twice.
  if (!loopSound_.empty() && !Service<Sound>().IsEventActive(loopSound_, &Object())) {
    Service<Sound>().PostEvent(loopSound_, &Object());
  }
  if (cameraWidget_) ShowSpeaker();

  // The next action may take this prompt over before the call returns.
  if (HoldsScript()) return;
  // Next may come back through TryRepopulate and store a new sequence. Emptying the field first
  // keeps that one; emptying it afterwards would lose it.
  if (const SequencePtr next = std::exchange(sequence_, nullptr)) next->Next();
}

void ActionPromptOverlay::Place() {
  if (!offsetContainer_) return;
  const RootUI& ui = RootUI::Instance();
  // The viewport values are shares of the screen, the offsets are added in its units: 0.5 of a
  // width of 1280 with an offset of -40 gives 600.
  offsetContainer_->SetLocalPosition(
      {action_.viewportX * static_cast<float>(ui.Width()) + action_.offsetX,
       action_.viewportY * static_cast<float>(ui.Height()) + action_.offsetY, 0});
  constexpr float kMargin = 10;
  if (clampScreen_) UIUtils::ClampWithinScreen(*offsetContainer_, kMargin, Inactive::kInclude);
}

// The label after the last text keeps its own, which may be a caption.
void ActionPromptOverlay::ShowTexts() {
  const std::vector<std::string>& texts = action_.strings;
  SceneObjectUtils::SetActiveIfExists(tapToContinue_, action_.tappable);
  for (size_t i = 0; i < labels_.size(); ++i) {
    // With one text and three labels, the first label gets the text, the second keeps its own and
    // the third is emptied.
    if (!labels_[i] || i == texts.size()) continue;
    // The texts of a line of dialogue are shown as they are; those of other prompts are keys to
    // translate.
    std::string text = i > texts.size()    ? std::string()
                       : isLineOfDialogue_ ? texts[i]
                                           : TranslateForPlayer(texts[i]);
    labels_[i]->SetText(ReplaceFormatting(text));
    if (i == 0 && Tunables().UI_TypewriterEffect && mayUseTypewriterEffect_) Type(*labels_[0]);
  }
}

void ActionPromptOverlay::Type(Label& label) {
  // The hint to tap stays hidden until the typing has finished.
  SceneObjectUtils::SetActiveIfExists(tapToContinue_, false);
  auto* typewriter = label.Object().Get<Typewriter>();
  // The typewriter and its listener are added once and used again when the prompt is taken over.
  // The listener reads action_ when the typing ends, so the latest action decides about the hint.
  if (!typewriter) {
    typewriter = &label.Object().Add<Typewriter>([](Typewriter& added) {
      added.charactersPerSecond = 50;
      added.fadeSeconds = 0.15f;
      added.stopSeconds = 0.2f;
    });
    Listen(typewriter->finished,
           [this] { SceneObjectUtils::SetActiveIfExists(tapToContinue_, action_.tappable); });
  }
  typewriter->Restart();
  // FinishTyping measures against the same unscaled clock.
  typingSince_ = SceneClock().UnscaledTime();
}

std::string ActionPromptOverlay::ReplaceFormatting(std::string_view text) const {
  return ReplaceEmphasis(text, emphasisReplacement_);
}

// ---- Who speaks ----

void ActionPromptOverlay::ShowSpeaker() {
  SceneObjectUtils::SetActiveIfExists(contentContainer_, !action_.childPrefab_id.empty());
  cameraWidget_->SetColor(kWhite);
  // The same speaker is not loaded again, only animated for the new text. If the model is still on
  // its way, Model() is null and DressSpeaker animates it on arrival.
  if (shownSpeaker_ != action_.childPrefab_id) {
    shownSpeaker_ = action_.childPrefab_id;
    cameraWidget_->SetAlpha(action_.speakingRemotely ? Tunables().Prompt_RemoteTransparency : 1);
    cameraWidget_->Show(
        {.modelId = action_.childPrefab_id, .shot = Shot::kBust, .zoom = action_.childScale});
  } else if (SceneObject* model = cameraWidget_->Model()) {
    Animate(*model);
  }
}

void ActionPromptOverlay::DressSpeaker(SceneObject& model) {
  // The offset is added to the model's present position, so this may run only once for each model.
  // The widget raises modelShown for a newly staged one.
  model.SetLocalPosition(model.LocalPosition() +
                         Vector3{action_.childOffsetX, action_.childOffsetY, 0});
  auto* troopView = model.Get<TroopViewComponent>();
  if (troopView && troopView->ActiveSubView()) {
    troopView->ActiveSubView()->InitModelAnimation(AnimatorControllerType::UI);
  }
  if (auto* attachments = model.Get<AttachmentViewComponent>()) {
    if (const auto* troop = action_.childTroopTemplate()) {
      attachments->SetUpFromTroopTemplate(*troop, nullptr, action_.attachments);
    }
  }
  if (troopView && action_.troopMaterial()) {
    MaterialUtils::SetReplacementMaterial(&model, action_.troopMaterial(), /*justShader=*/false);
  }
  if (action_.speakingRemotely) MaterialUtils::SetRemoteShader(&model);
  Animate(model);
}

void ActionPromptOverlay::Animate(SceneObject& model) const {
  auto* troopView = model.Get<TroopViewComponent>();
  // Only a model with a troop view is animated; others stay as they are.
  if (!troopView) return;
  troopView->SetAnimationParameter("numIdleAnims", 1);
  if (!action_.prefabAnimationTrigger.empty()) {
    troopView->SetAnimationTrigger(action_.prefabAnimationTrigger);
  }
}

void ActionPromptOverlay::PlayStartSound() const {
  if (!startSound_.empty()) Service<Sound>().PostEvent(startSound_);
}

// ---- Taps ----

void ActionPromptOverlay::HandleClickedBackground() {
  // A line of dialogue without a sequence has already led on, so further taps on it do nothing.
  // Other prompts still close without one.
  if (closed_ || (isLineOfDialogue_ && !sequence_)) return;
  constexpr float kRush = 10;
  if (auto* clips = Object().Get<ClipPlayer>(); clips && clips->IsPlaying()) {
    // A tap while clips play only hurries them: what would take another second at normal speed is
    // over in 0.1. It takes a further tap to go on.
    for (ClipState& clip : clips->States()) clip.speed = kRush;
    return;
  }
  if (FinishTyping()) return;
  if (isLineOfDialogue_) {
    SendToBackground();
  } else {
    Close();
  }
  // Called last, when this prompt has already stepped back or begun to close, since the next step
  // may bring up another.
  if (const SequencePtr next = std::exchange(sequence_, nullptr)) next->Next();
}

// Not at once: a second tap in haste would pass over a text that nobody has seen.
bool ActionPromptOverlay::FinishTyping() {
  // A tap 0.3 seconds after the start is swallowed, one after 0.5 completes the text. Both return
  // true, so neither leads on to the next step.
  constexpr float kMinTypewriterSeconds = 0.4f;
  bool wasTyping = false;
  for (const Label* label : labels_) {
    auto* typewriter = label ? label->Object().Get<Typewriter>() : nullptr;
    if (!typewriter || !typewriter->IsTyping()) continue;
    wasTyping = true;
    if (SceneClock().UnscaledTime() - typingSince_ >= kMinTypewriterSeconds) typewriter->Finish();
  }
  return wasTyping;
}

// To be paired with BringToForeground: a panel at depth 5 goes to 4 and back to 5, but two calls
// in a row would take it to 3.
void ActionPromptOverlay::SendToBackground() {
  if (Panel* panel = Object().GetInChildren<Panel>()) panel->SetDepth(panel->Depth() - 1);
  SceneObjectUtils::SetActiveIfExists(textPanels_, false);
  if (cameraWidget_) cameraWidget_->SetColor(kBehind);
}

void ActionPromptOverlay::BringToForeground() {
  if (Panel* panel = Object().GetInChildren<Panel>()) panel->SetDepth(panel->Depth() + 1);
  SceneObjectUtils::SetActiveIfExists(textPanels_, true);
  if (cameraWidget_) cameraWidget_->SetColor(kWhite);
  PlayStartSound();
}

// ---- Its end ----

// A frame later, since what follows may be another prompt, which whoever closes this one would take
// for the present one.
void ActionPromptOverlay::Close() {
  // Further calls do nothing, so PerformClose is started only once.
  if (std::exchange(closed_, true)) return;
  Logger::InfoCh(LogChannels::Prompts, "Closing prompt", Object().name);
  Start(PerformClose());
}

FrameRoutine ActionPromptOverlay::PerformClose() {
  co_await NextFrame();
  // Stopped for the same object that Populate started it on.
  if (!loopSound_.empty()) Service<Sound>().PostStopEvent(loopSound_, &Object());
  auto* clips = Object().Get<ClipPlayer>();
  if (!clips || !clips->Play(fadeOutClip_)) OnFadedOut();
}

void ActionPromptOverlay::OnFadedOut() {
  // The loop below still reads action_, so the object's members must outlast this call to Destroy.
  Object().Destroy();
  if (!Session::HasProfile()) return;
  for (const config::ActionItem& item : action_.onClosed) {
    // Each item is judged when its turn comes, after the actions of those before it have been
    // started.
    if (Requirements::Eval(item.requirement(), {User()}))
      Session::Instance().Actions().Run(item.actions);
  }
}

REGISTER_COMPONENT(ActionPromptOverlay);

}  // namespace vorn
