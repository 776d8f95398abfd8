// A screen that shows changing data. While it is behind another screen, it misses changes, so it is refreshed
// whenever it comes back:
//     class SoupFrame : public FormBase, public Refreshable {
//     public:
//         void Refresh() override;
#pragma once

class Refreshable {
public:
    // Updates the screen. Also called when the data change.
    virtual void Refresh() = 0;

protected:
    ~Refreshable() = default;
};
