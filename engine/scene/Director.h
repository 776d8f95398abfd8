// Runs the current scene, frame by frame.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

class Layer;
class Node;

class Director {
public:
    // The game's size, as given at the start. It stays the same when the window changes.
    static Size winSize();
    static float dotsPerInch();

    // Replaces the running scene. Null: none runs.
    static void runScene(Node* scene);
    static Node* scene();

    // While paused, nothing moves and nothing is drawn. That time is skipped.
    static void pause();
    static void resume();
    // Sets `isEnded`, with which a desktop host leaves its loop.
    static void end();
    static bool isEnded();

    static void listenToTilt(Layer* layer, bool listens);  // called by Layer::setAccelerometerEnabled
};

}  // namespace engine
