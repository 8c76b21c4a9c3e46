// The curtain while an outside service is asked. When there is no answer for long, it lets the
// player go on; an answer may still come.
#pragma once

#include "system/routines/routine_scheduler.h"
#include "ui/curtain/transition.h"

namespace vorn {

class PatientCurtain {
 public:
  PatientCurtain();

  void Show(TransitionType type);  // its patience begins anew each time
  // False once it has let the player go on.
  bool IsDown() const { return lock_.Curtain(); }
  Transition::Lock Take();  // the service has answered; what is left of it
  void Release() { Transition::Lock released = Take(); }

 private:
  FrameRoutine LosePatience();

  Transition::Lock lock_;
  RoutineHandle patience_;
  RoutineOwner routines_;
};

}  // namespace vorn
