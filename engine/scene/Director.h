// Runs the one scene, frame by frame.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

class Layer;
class Node;

class Director {
public:
    // As given at the start; it never changes.
    static Size winSize();
    static float dotsPerInch();

    static void runScene(Node* scene);
    static Node* scene();

    // Nothing moves and nothing is drawn while paused; the time is not made up for.
    static void pause();
    static void resume();
    // The host leaves its loop.
    static void end();
    static bool isEnded();

    static void listenToTilt(Layer* layer, bool listens);
};

}  // namespace engine
