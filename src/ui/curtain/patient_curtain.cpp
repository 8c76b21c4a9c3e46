/*
 * Holds one curtain lock while a routine waits beside it; whichever comes first, the answer or the
 * end of the wait, lets go of the lock.
 */
#include "ui/curtain/patient_curtain.h"

#include <utility>

#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"

namespace vorn {

PatientCurtain::PatientCurtain() : routines_(Scene::Current().Routines()) {}

void PatientCurtain::Show(TransitionType type) {
  // The new lock is taken before the assignment releases the old one, so there is no gap between
  // them.
  lock_ = Transition::Show(type);
  patience_.Stop();
  patience_ = routines_.Start(LosePatience());
}

Transition::Lock PatientCurtain::Take() {
  // Stopped first, or the routine would later warn of a missing answer that has come.
  patience_.Stop();
  return std::move(lock_);
}

FrameRoutine PatientCurtain::LosePatience() {
  constexpr float kSeconds = 30;
  co_await RealSeconds(kSeconds);
  Logger::WarnCh(LogChannels::UI, "An outside service doesn't answer; the player goes on");
  lock_.Release();
}

}  // namespace vorn
