// How a battle has ended: stars or the damage done, what was won, and whom both sides have used. The same
// page shows the mail about a raid on the player's own town.
#pragma once

#include <functional>
#include <map>

#include "Classes/Net/MailRecords.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

class D_Image;
class D_Label;
class D_ListBox;
class Hero;
struct T_DungenInfo;

class BattleReportFrame : public BaseFrame {
public:
    BattleReportFrame() : BaseFrame("BattleReport.xml") {}
    static BattleReportFrame* Instance() { return single<BattleReportFrame>(); }

    void Show(const MSG_RESP_FINISHBATTLE& result);
    // Of a raid on the player's own town, from the mail box, to which it leads back.
    void Show(const MSG_RESP_READEMAIL& report);
    // Of a defence that was watched.
    void Show(bool lost, int experience, int money, int crystal, int heroClips);
    void Close(bool animated = false) override;
    // What heroes have learned in it, by their kind.
    void setHeroAddExpMap(std::map<uint16_t, int32_t> gains) { m_heroExp = std::move(gains); }
    // Won without a fight; `again` asks for the next time, at the price that the button shows.
    void ShowDungeonCleanInfo(const T_DungenInfo& dungeon, bool learned, int heroClips,
                              std::function<void()> again);
    // Amounts by their kind: 0 money, 1 crystal, 2 experience, 3 hero chips.
    void ShowInstanceCleanInfo(const std::map<int, int>& rewards, std::function<void()> again);

    // As good as the button that leads out.
    bool backKey();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    struct Unit {
        int id = 0, count = 1;
    };
    using Sections = std::vector<std::vector<Unit>>;
    static Sections read(const std::string& units);

    void _btnClick(D_Control* control);
    void _FrameClick(D_Control*);
    void leave();
    void backToMail();
    static void _playBackground();
    void showSweep(const char* back, std::function<void()> again);
    // --- BattleReportHeroes.cpp
    void share(int experience);
    std::vector<const Hero*> learners() const;
    void showHeroes();
    void ShowAddHeroExpInfo(const Hero& hero, D_Canvas& canvas);
    void SetImageHeroAddExp();
    void StopHeroEffect();
    void showResult(bool won, int stars);
    void showTitle(bool won, int percent);
    void showAmount(const char* canvas, const std::string& text);
    void _setBattleInfo(const std::string& units, int money, int crystal);
    void listUnits(const std::string& units, int money, int crystal);
    void addUnit(D_ListBox* list, const Unit& unit);
    void addPicture(D_ListBox* list, const std::string& picture);
    void _stopAllEffect();

    D_ListBox *m_left = nullptr, *m_right = nullptr, *m_heroes = nullptr;
    std::map<uint16_t, int32_t> m_heroExp;
    bool m_isMail = false;
    int m_shareExp = 0;  // of what was won, for each hero
    Effects m_effects, m_heroEffects;
    struct {
        const char* back = nullptr;  // the screen from which it was asked; null: a battle was fought
        std::function<void()> again;
    } m_sweep;
};
