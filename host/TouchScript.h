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
    // Set by main.cpp: where a control is, and how to open a screen.
    static inline std::function<std::optional<engine::Point>(const std::string& control)> placeOf;
    static inline std::function<void(const std::string& screen)> open;
    // Whether the town is still loading. Meanwhile an action that opens a screen, or taps a control that
    // can't be touched yet, waits, and so do all that follow it.
    static inline std::function<bool()> isLoading;

    // Reads actions, one a line: "30 tap 512 384", "40 tap BagFrame.CloseImg", "50 open BagFrame", "60 drag
    // 100 600 900 600 20" (the last number: frames), "90 text Hello", "95 key back", "97 away 60" (seconds in
    // another application), "99 shot a.png". Positions are counted from the top left; # begins a remark.
    // Returns what is wrong, or an empty text.
    std::string read(const std::string& text);
    // Reads the next lines once all actions are done. The frames of each line count from the end of the one
    // before. The game stands still until a line arrives; false if the input has ended.
    bool follow(std::istream& in, int frame);
    bool isEmpty() const { return m_steps.empty(); }
    // Does the actions of this frame.
    void play(int frame);
    // Whether this frame has to be drawn: a picture shows the frame before it, and taps look for controls
    // where they were last drawn. After the last action each frame is drawn, since the next line may need it.
    bool looksAt(int frame) const;

private:
    struct Step {
        int frame;
        enum Kind { Touch, Text, Key, Away, Shot, Open, Tap } kind;
        int phase = 0;       // of a touch: an engine::TouchDispatcher::Phase
        float x = 0, y = 0;  // position of the touch
        int key = 0;         // an engine::KeyDispatcher::Key
        float seconds = 0;   // in another application
        std::string text;    // text to type, file of a picture, screen or control
    };
    static void tap(const std::string& control);
    bool mustWait(int frame) const;
    std::vector<Step> m_steps;
    int m_waited = 0;  // how many frames it has waited for the town
};
