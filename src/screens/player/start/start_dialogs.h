// The messages that stand between the player and his game, or its end.
#pragma once

#include <string>

#include "system/routines/frame_routine.h"

namespace vorn {

struct ErrorIncident;

// Closing it restarts the application. That of a forced upgrade opens the link, and never closes;
// that of a refused login needs a session, and offers the ways into another account.
void ShowIncidentDialog(const ErrorIncident& incident);

// A newer version is there, which he may fetch or not.
void ShowUpgradeOffer(const std::string& upgradeUrl);

void ShowUnsupportedDeviceDialog();  // closing it quits

// At home, once, if the file that says whose account this device has was damaged: the server then
// takes him for a newcomer.
void TellOfLostIdentity();

void AskWhetherToQuit();

// The device has no program for it, so the player gets to read it.
void ShowUnopenedAddress(const std::string& url);

// Why the game is about to ask for the storage. Ends when he has closed it.
FrameRoutine ExplainPermissions();

}  // namespace vorn
