#include "Classes/UI/GuildBattle/ConsortiaBattleReportFrame.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextLost = 992602, TextTooLate = 34600, TextTryAgain = 992604 };
enum { Victory = 8, Light = 29, SecondStar = 30, ThirdStar = 31, Defeat = 12 };

}  // namespace

void ConsortiaBattleReportFrame::ShowConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message) {
    m_result = message;
    IsShow() ? _initData() : Show();
}

void ConsortiaBattleReportFrame::Close(bool animated) {
    m_shine.stop();
    BaseFrame::Close(animated);
}

void ConsortiaBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_lost, "CanvasLeft.ListBoxBattle");
    onClick("CanvasCenter.ExitBtn", [this] { leave(); });
}

void ConsortiaBattleReportFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasCenter.ExitBtn.Label", Texts::Leave);
    setText("CanvasCenter.LabelOutTime", TextTooLate);
    setText("CanvasLeft.LabelTitle", TextLost);
    setText("CanvasWinFlag.CanvasPlay.Word", Texts::Victory);
    setText("CanvasWinFlag.ImageWinBkg.Word", Texts::NotThisTime);
}

void ConsortiaBattleReportFrame::_initData() {
    BaseFrame::_initData();
    const bool won = m_result.stars > 0;
    show("CanvasWinFlag.CanvasPlay", won);
    show("CanvasWinFlag.ImageWinBkg", !won);
    for (int star = 1; star <= 3; ++star)
        show(formatText("CanvasWinFlag.CanvasPlay.ImageStar_%d", star), star <= m_result.stars);
    m_shine.play(won ? Victory : Defeat, get(won ? "CanvasWinFlag.CanvasPlay" : "CanvasWinFlag.ImageWinBkg"));
    if (won) m_shine.add(Light, get("CanvasWinFlag.CanvasPlay"));
    for (int star = 2; star <= std::min<int>(m_result.stars, 3); ++star)
        m_shine.add(star == 2 ? SecondStar : ThirdStar,
                    get(formatText("CanvasWinFlag.CanvasPlay.ImageStar_%d", star)));
    BattleGround::celebrate(won);

    setText("CanvasCenter.LabelTitle", won ? Texts::Beaten : TextTryAgain);
    setText("CanvasCenter.LabelEnemy", ChoosePlayer::Instance()->GetName());
    show("CanvasCenter.LabelTitle", m_result.counted);
    show("CanvasCenter.LabelEnemy", m_result.counted);
    show("CanvasCenter.CanvasIntegra", m_result.counted);
    show("CanvasCenter.LabelOutTime", !m_result.counted);
    setText("CanvasCenter.CanvasIntegra.LabelNum", formatText("+%d", m_result.points));
    m_lost->RemoveAll();
    if (won && m_result.counted) showLost();
    show("CanvasLeft", m_lost->Count());
}

void ConsortiaBattleReportFrame::showLost() {
    const Player* player = GetMainPlayer();
    const auto& alive = player->battleSet.heroes;
    for (uint32_t id : player->battleSet.placed) {
        const Hero* hero = player->GetHeroById(id);
        if (hero && hero->GetHeroInfo() && std::find(alive.begin(), alive.end(), id) == alive.end())
            addLost(hero->GetHeroInfo()->Icon_s, "ui/res/head_bk.png", levelText(hero->GetLvl()));
    }
    std::map<uint16_t, int> soldiers;
    for (const auto& [barracks, kinds] : player->lostSoldiers)
        for (auto [soldier, count] : kinds) soldiers[soldier] += count;
    for (auto [soldier, count] : soldiers)
        if (const T_SoldierInfo* row = soldierTables().GetSoldierInfo(soldier))
            addLost(row->Icon_s, "ui/res/head_bk_soldier.png", timesText(count));
}

void ConsortiaBattleReportFrame::addLost(const std::string& picture, const std::string& background,
                                         const std::string& number) {
    auto* row = m_lost->Append();
    row->SetPicture("ImgBkg", background);
    row->SetPicture("ImgSoldier", picture);
    row->SetText("LabelNum", number);
}

void ConsortiaBattleReportFrame::leave() {
    Close();
    ChoosePlayer::Instance()->ResetAll();
    Battles::home();
}
