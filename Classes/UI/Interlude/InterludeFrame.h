// The curtain between the city and a battle, a visit or a replay: it is down until the server has answered
// and the map is ready. After a while the player may change his mind. Before a battle for two it shows who
// comes along.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"

class D_Image;
class D_Label;
class Hero;

enum InterludeFrameType { InterludeBattle = 0, InterludeCoop = 1, InterludeCoopWithExit = 2 };

class InterludeFrame : public BaseFrame {
public:
    InterludeFrame() : BaseFrame("interlude_new.xml") {}
    static InterludeFrame* Instance() { return single<InterludeFrame>(); }

    // Nothing when it is down already. The button that leads back takes touches after so many seconds, 0 for
    // never; the screen given is shown again by it.
    void PlayStart(int backSeconds = 0, FormBase* back = nullptr, bool fadeIn = true);
    void PlayStartForMultiPve(InterludeFrameType type, FormBase* back);
    // Nothing when it isn't down.
    void PlayEnd();
    void Close(bool animated = false) override;
    // For every answer that would begin a battle: whether the player has gone back meanwhile. Ends what was
    // being prepared; the answer counts no more.
    bool CheckIsBack();
    // Every frame while it plays.
    void Update(float seconds);

    // --- Before a battle for two. The heroes are only looked at.
    void SetTimeDown(float seconds);
    void UpdateMultiPveInfoTop(std::vector<const Hero*> heroes, int spell);
    void UpdateMultiPveInfoButtom(const std::string& name, std::vector<const Hero*> heroes);
    void UpdateMultiPveMagic(bool upper, int spell);
    void ShowMultiPveBackBtn();
    // What the room does when the time is up, and when the player leaves it.
    std::function<void()> timeIsUp, leaveRoom;

    bool IsNoNeedToStore(int) const override { return true; }

protected:
    void _initUI() override;
    void _initData() override;

private:
    // One of two players: who he is, his heroes and the spell he has brought.
    struct Side {
        D_Canvas *head = nullptr, *heroes = nullptr, *skill = nullptr;
        D_Image* spell = nullptr;
        D_Label* name = nullptr;
        std::vector<D_Canvas*> boxes;
        void show(bool shown);
    };
    void initSide(Side& side, const std::string& number);
    static void _reflashHeroList(Side& side, std::vector<const Hero*> heroes);

    void _backBtnClick(D_Control*);
    void goBack();
    void _multiPveBackBtnClick(D_Control*);
    void _playStopCallback();
    bool mayFall();
    void _showMultiInfo();
    void _multiInfoShown();
    void showLogo(bool shown);
    void countDown(float seconds);

    D_Image *m_background = nullptr, *m_logo = nullptr, *m_backImage = nullptr;
    D_Label *m_loading = nullptr, *m_timeLabel = nullptr;
    D_Canvas *m_back = nullptr, *m_multiInfo = nullptr, *m_leave = nullptr;
    Side m_upper, m_lower;
    float m_logoY = 0, m_loadingY = 0;
    engine::Point m_multiPlace;

    InterludeFrameType m_type = InterludeBattle;
    engine::Weak<FormBase> m_returnTo;
    bool m_wentBack = false, m_rises = false;
    RequestLock m_leaving;
    int m_picture = 0, m_dots = 0;
    float m_pictureTime = 0, m_dotTime = 0;   // seconds until the next
    float m_backDelay = 0, m_backTime = 0;    // seconds
    float m_countTotal = 0, m_countTime = 0;  // seconds
    int m_countShown = 0;
};
