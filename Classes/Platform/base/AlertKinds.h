// What each kind of the alert dialog says and offers, and which actions it needs. What these do comes from
// the features, through Alerts.
#pragma once

#include <cstdint>

struct AlertKind {
    enum Text : uint8_t {
        Said,      // the text; formatted with the values where it has places for them
        Empty,     // no text
        Caller,    // the caller sets it afterwards
        Computed,  // installed with Alerts::text
    };
    enum Flags : uint16_t {
        NoAction = 1,       // OK only closes
        Returns = 2,        // OK shows the calling screen again
        NoClose = 4,        // without the close image
        NoOk = 8,           // without the OK button
        Quits = 16,         // the close image ends the game
        ToCity = 32,        // closing leads to the main city, unless a battle or unsaved work would be lost
        Name = 64,          // shows the caller's text in the name label
        Offers = 128,       // three buttons of the offer walls in place of OK
        Countdown = 256,    // the first value is a number of seconds
        CloseButton = 512,  // the close image does something of its own,
        Closed = 1024,      // and so does every way in which it closes
    };

    bool needsOk() const { return !(flags & (NoAction | Returns)); }

    uint8_t kind;
    const char* feature;
    uint32_t text;
    int flags = 0;
    Text how = Said;
    uint32_t title = 68;
    uint32_t okLabel = 1;
    int8_t values = 0;  // how many it needs: n exactly, or -n for at least n
    int8_t first = 0;   // the value that the text begins with
};

// Null for a number that the table doesn't have.
const AlertKind* findAlertKind(int kind);
