// Plays taps, drags, texts and keys at given frames, as a person would have done, and takes pictures.
#pragma once

#include <functional>
#include <istream>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

class TouchScript {
public:
    // Whoever starts the game lends them.
    static inline std::function<std::optional<engine::Point>(const std::string& control)> placeOf;
    static inline std::function<void(const std::string& screen)> open;
    // On its way to the town: what is named there waits for it, and all that follows waits along.
    static inline std::function<bool()> isLoading;

    // One action a line: "30 tap 512 384", "40 tap BagFrame.CloseImg", "50 open BagFrame", "60 drag 100 600
    // 900 600 20" (the last number: frames), "90 text Hello", "95 key back", "97 away 60" (seconds in another
    // application), "99 shot a.png". Places count from the top left; # begins a remark. Says what is wrong, if
    // anything.
    std::string read(const std::string& text);
    // Plays one line after the other from there, each counting its frames from the end of the one before.
    // With no more to do the game stands still until the next line comes; false when none will.
    bool follow(std::istream& in, int frame);
    bool isEmpty() const { return m_steps.empty(); }
    // Hands the engine what belongs to this frame.
    void play(int frame);
    // Whether this frame will be looked at: a picture shows the one before it, and a finger finds things where they
    // have been drawn last. What the next line wants nobody knows yet.
    bool looksAt(int frame) const;

private:
    struct Step {
        int frame;
        enum Kind { Touch, Text, Key, Away, Shot, Open, Tap } kind;
        int phase = 0;  // of a touch, or the key
        float x = 0, y = 0;  // or the seconds away
        std::string text;  // or the picture's file, the screen, the control
    };
    static void tap(const std::string& control);
    bool mustWait(int frame) const;
    std::vector<Step> m_steps;
    int m_waited = 0;  // frames
};
