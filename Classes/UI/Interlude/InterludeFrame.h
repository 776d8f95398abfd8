// The curtain between the city and a battle, as its neighbours call it. Not built yet.
#pragma once

class InterludeFrame {
public:
    static InterludeFrame* Instance();

    void PlayStart();
    // Nothing when it isn't up.
    void PlayEnd();
    // The player changed his mind while the battle was being fetched.
    bool CheckIsBack() const { return false; }
    bool IsShow() const { return false; }
};
