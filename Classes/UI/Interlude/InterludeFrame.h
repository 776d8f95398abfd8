// The loading screen between the town and a battle, a visit or a replay. It is shown until the server has
// answered and the map is ready. After a while the player may go back. Before a battle for two it shows both
// players.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"

class D_Image;
class D_Label;
class Hero;

// `InterludeCoop`, `InterludeCoopWithExit`: before a battle for two, without and with an exit from the start.
enum InterludeFrameType { InterludeBattle = 0, InterludeCoop = 1, InterludeCoopWithExit = 2 };

class InterludeFrame : public BaseFrame {
public:
    InterludeFrame() : BaseFrame("interlude_new.xml") {}
    static InterludeFrame* Instance() { return single<InterludeFrame>(); }

    // After this number of seconds, the server's answer counts as lost.
    static constexpr float LostSeconds = 30;

    // Shows the screen; does nothing if it is shown already and isn't fading out. A button that works after
    // `backSeconds` leads back to `back`, or home if `back` is null. With 0 seconds, it works after
    // `LostSeconds`.
    void PlayStart(int backSeconds = 0, FormBase* back = nullptr, bool fadeIn = true);
    // As `PlayStart`, but before a battle for two.
    void PlayStartForMultiPve(InterludeFrameType type, FormBase* back);
    void whenCovered(std::function<void()> close);  // see `Interlude::whenCovered`
    bool isClosingWindow() const { return !m_whenCovered.empty(); }
    // Fades the screen out, if it is shown.
    void PlayEnd();
    void Close(bool animated = false) override;
    // For a battle for two that can't start. If the player has turned back from a battle that he had
    // requested, closes this screen, clears the preparations, leads him home, and returns true.
    bool CheckIsBack();
    // Called in each frame until the screen begins to fade out.
    void Update(float seconds);

    // --- Before a battle for two. The heroes still belong to the caller.
    void SetTimeDown(float seconds);  // starts the countdown to the battle; 0 removes it
    // The player is shown at the top, his teammate below him. `spell`: id of the player's spell.
    void UpdateMultiPveInfoTop(std::vector<const Hero*> heroes, int spell);
    void UpdateMultiPveInfoButtom(const std::string& name, std::vector<const Hero*> heroes);
    void UpdateMultiPveMagic(bool upper, int spell);  // `upper`: the player's own spell
    void ShowMultiPveBackBtn();                       // shows the exit
    // Set in `Coop.cpp`: called when the countdown ends, and when the player taps the exit.
    std::function<void()> timeIsUp, leaveRoom;

    bool IsNoNeedToStore(int) const override { return true; }

protected:
    void _initUI() override;
    void _initData() override;

private:
    // One of two players: his name, his heroes and the spell that he has brought.
    struct Side {
        D_Canvas *head = nullptr, *heroes = nullptr, *skill = nullptr;
        D_Image* spell = nullptr;
        D_Label* name = nullptr;
        std::vector<D_Canvas*> boxes;
        void show(bool shown);
    };
    void initSide(Side& side, const std::string& number);  // `number`: the end of its controls' names
    static void _reflashHeroList(Side& side, std::vector<const Hero*> heroes);

    void covers();                      // called when the screen has faded in
    void delayBackButton(int seconds);  // see `PlayStart`
    void _backBtnClick(D_Control*);
    void goBack();                           // ends the wait for the server's answer
    void _multiPveBackBtnClick(D_Control*);  // called when the player taps the exit before a battle for two
    void _playStopCallback();                // called when the screen has faded out
    bool prepareOpening();                   // false: the screen is shown already, and isn't fading out
    void animate(float seconds);  // animates the picture in the middle, and the dots after the text
    void _showMultiInfo();        // lets the players' names and heroes drop in
    void _multiInfoShown();       // called when the names and heroes are in their place
    void showLogo(bool shown);
    bool isCoop() const { return m_type != InterludeBattle; }  // before a battle for two
    void countDown(float seconds);

    D_Image *m_background = nullptr, *m_logo = nullptr, *m_backImage = nullptr;
    D_Label *m_loading = nullptr, *m_timeLabel = nullptr;
    D_Canvas *m_back = nullptr, *m_multiInfo = nullptr, *m_leave = nullptr;
    Side m_upper, m_lower;
    float m_logoY = 0, m_loadingY = 0;
    engine::Point m_multiPlace;  // position of `m_multiInfo` once it has dropped in

    InterludeFrameType m_type = InterludeBattle;
    engine::Weak<FormBase> m_returnTo;  // `back` of `PlayStart`
    bool m_wentBack = false,            // the player has turned back
        m_fadesOut = false, m_fadesIn = false;
    std::vector<std::function<void()>> m_whenCovered;
    RequestLock m_leaving;  // locked after a tap on the exit
    int m_picture = 0, m_dots = 0;
    float m_pictureTime = 0,  // seconds until the next picture
        m_dotTime = 0;        // seconds until the next dot
    float m_backDelay = 0,    // seconds from the start until the player may go back
        m_backTime = 0;       // seconds since the start, or since the teammate's heroes are shown
    float m_countTotal = 0,   // length of the countdown, in seconds; 0: none runs
        m_countTime = 0;      // seconds of the countdown that are over
    int m_countShown = 0;     // the number of the countdown that is shown
};
