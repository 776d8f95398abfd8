// A screen with news, which pass by while it lies behind another. Whichever way it comes back, it shows what is
// true by then:
//     class SoupFrame : public FormBase, public Refreshable {
//     public:
//         void Refresh() override;
#pragma once

class Refreshable {
public:
    // What is true now. The player keeps his tab, his page and his row. The news call it, too.
    virtual void Refresh() = 0;

protected:
    ~Refreshable() = default;
};
