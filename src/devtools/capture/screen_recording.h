// Records the world on the screen as a video among the player's files. It ends with the world.
#pragma once

#include <string>

namespace vorn::ScreenRecording {

void Start();
void Stop();
void ShowPreview();  // in the program that the user has for videos
void Discard();

bool HasEncoder();
bool IsPossible();  // now
bool IsRunning();
bool HasRecording();
std::string LastError();

}  // namespace vorn::ScreenRecording
