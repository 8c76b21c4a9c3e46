// Replaces the scene's roots by those of a scene template, which may have to be fetched first.
#pragma once

#include <string>

#include "content/bundles/bundle_loader.h"

namespace vorn {

// The bundle of "Assets/scenes/Canvas.xml" is "scene_canvas.assetbundle", or this device's variant
// of "scene_canvas-lod.assetbundle". Without that, the scene is the asset "scenes/Canvas". One that
// isn't there is told to `onError`, or else logged, and all stays as it is.
FrameRoutine LoadSceneAsyncTask(std::string scenePath, BundleLoader::OnProgress onProgress = {},
                                BundleLoader::OnError onError = {});

}  // namespace vorn
