// What each kind of alert dialog shows, and which actions it needs. Features add the actions through
// `Alerts`.
#pragma once

#include <cstdint>

// What most kinds of alerts have in common. A row of the table only names what is different.
struct AlertDetails {
    enum TextFrom : uint8_t {
        Table,     // the row's text, with the values in its placeholders
        None,      // no text, unless the caller sets one afterwards
        Caller,    // the caller sets it afterwards; the previous text isn't cleared before
        Computed,  // the function that a feature has added with Alerts::text
    };
    enum Flags : uint16_t {
        NoAction = 1,       // OK needs no action
        Returns = 2,        // OK shows the calling screen again
        NoClose = 4,        // without the close image
        NoOk = 8,           // without the OK button
        Quits = 16,         // the close image ends the game
        ToCity = 32,        // closing leads to the main city, except from battles and the layout editor
        Name = 64,          // shows the caller's text in the name label
        Offers = 128,       // two buttons for offer walls in place of OK
        Countdown = 256,    // the first value is a number of seconds
        CloseButton = 512,  // the close image needs an action of its own
        Closed = 1024,      // closing needs an action, OK included
    };

    int flags = 0;
    TextFrom textFrom = Table;
    uint32_t title = 68;   // Texts::OneMoment
    uint32_t okLabel = 1;  // Texts::Ok
    int8_t values = 0;     // how many values it needs: n exactly, -n for at least n, or 0 for any number
    // Which value fills the text's first placeholder, from 0.
    int8_t firstValue = 0;
};

struct AlertKind : AlertDetails {
    constexpr AlertKind(uint8_t kind, const char* feature, uint32_t text, AlertDetails details = {})
        : AlertDetails(details), kind(kind), feature(feature), text(text) {}

    bool has(Flags flag) const { return flags & flag; }
    bool needsOk() const { return !(flags & (NoAction | Returns)); }

    uint8_t kind;         // E_AlertType
    const char* feature;  // for `Alerts::missing`
    uint32_t text;        // id of a text: assets/text; 0: none
};

// Null for an unknown kind.
const AlertKind* findAlertKind(int kind);
