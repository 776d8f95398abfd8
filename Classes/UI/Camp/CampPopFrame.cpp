/*
 * Runs one small window with three pages: for buying a pep talk, for giving it back, and for
 * taking a season's reward. `Show` stores the tab and the pep talk, and `_initData` then shows the
 * matching page and has its update method fill it. `m_buff` links the steps for the pep talks: the
 * page is filled from it, a tap on an offer changes it, and the buttons to buy and to return send
 * it.
 */
#include "Classes/UI/Camp/CampPopFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Camp/CampBossFrame.h"
#include "Classes/UI/Camp/CampLook.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int Offers = 3;  // pep talks on sale
constexpr float ChosenScale = 1.1f;
enum : uint32_t { TextReturn = 15, TextYourPlace = 125654, TextReturnTip = 125655, TextBuff = 125656 };

std::string offer(int i) { return formatText("CanvasBuyBuff.ItemCanvas%d", i + 1); }
CampBuff pepTalk(int spell) { return CampBuff(uint32_t(spell)); }

}  // namespace

CampPopFrame::CampPopFrame() : BaseFrame("CampPop.xml") {
    m_bCenter = true;
    m_bShade = true;
}

void CampPopFrame::Show(E_CampPopFrameTab tab, int buff) {
    m_tab = tab;
    m_buff = buff;
    Show();
}

void CampPopFrame::ShowFor(const ScreenTarget& target) {
    // The target's tab is checked before it becomes a value of the enum: 2 opens the reward, while
    // 5 falls back to `BuyBuff`. An id of 0 equals `FirstBuff` and so selects the first offer when
    // buying.
    Show(target.tab >= BuyBuff && target.tab <= RankReward ? E_CampPopFrameTab(target.tab) : BuyBuff,
         target.id);
}

void CampPopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    onClick("MainFrame.CloseImg", [this] { Close(true); });
    for (int i = 0; i < Offers; ++i)
        onClick(offer(i), [this, i] {
            // The tag holds the spell of the offer, put there by `updateBuyBuff`. Updating the
            // page then moves the mark and changes the text and the price.
            m_buff = get(offer(i))->getTag();
            updateBuyBuff();
        });
    onClick("CanvasBuyBuff.BtnBuy", [this] { buy(); });
    onClick("CanvasSoldBuff.BtnSold", [this] {
        RequestCampBossBuyInfo(uint32_t(m_buff), ReturnCampBuff);
        Close();
    });
    onClick("CanvasReward.BtnGetReward", [this] {
        Close();
        playerCamp->RequestGetCampBossReward();
    });
}

void CampPopFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasSoldBuff.TipLabel", TextReturnTip);
    setText("CanvasSoldBuff.BtnSold.Label", TextReturn);
    setText("CanvasReward.BtnGetReward.Label", Texts::Take);
}

void CampPopFrame::_initData() {
    constexpr const char* pages[] = {"CanvasBuyBuff", "CanvasSoldBuff", "CanvasReward"};  // by tab
    // Stops the build if the pages and the tabs get out of step: `RankReward` is 2, so there must
    // be 3 pages.
    static_assert(std::size(pages) == RankReward + 1);
    for (int tab = BuyBuff; tab <= RankReward; ++tab) show(pages[tab], tab == m_tab);
    setText("MainFrame.TitleLabel", m_tab == BuyBuff ? TextBuff : Texts::About);
    switch (m_tab) {
        case BuyBuff: return updateBuyBuff();
        case ReturnBuff: return updateSoldBuff();
        case RankReward: return updateGetReward();
    }
}

void CampPopFrame::updateBuyBuff() {
    const std::vector<T_CampBossBuff>& offers = dungeonTables().campBossBuffs();
    // `FirstBuff` is not a spell but a request for the first offer. It is replaced in `m_buff`
    // itself, so that the mark, the text, the price and later `buy` work with the offer's own id.
    if (m_buff == FirstBuff && !offers.empty()) m_buff = offers[0].id;
    for (int i = 0; i < Offers; ++i) {
        auto* canvas = get<D_Canvas>(offer(i));
        const bool exists = size_t(i) < offers.size();
        // With fewer than three offers the spare places are hidden; a fourth offer in the table
        // has no place here.
        canvas->setVisible(exists);
        if (!exists) continue;
        const T_CampBossBuff& row = offers[size_t(i)];
        const bool isChosen = row.id == m_buff;
        canvas->setTag(row.id);
        // The scale and the mark are set for each offer shown, not just for the chosen one, so
        // that the offer chosen before goes back to its normal look.
        canvas->setScale(isChosen ? ChosenScale : 1);
        canvas->Show("select", isChosen);
        canvas->SetPicture("Img", pepTalk(row.id).picture());
        canvas->SetText("Lv", pepTalk(row.id).level());
    }
    setText("CanvasBuyBuff.ContentLabel", pepTalk(m_buff).about());
    const T_CampBossBuff* chosen = dungeonTables().GetCampBossBuffPrice(m_buff);
    setText("CanvasBuyBuff.BtnBuy.Label", chosen ? std::to_string(chosen->price) : "");
}

void CampPopFrame::buy() {
    const T_CampBossBuff* chosen = dungeonTables().GetCampBossBuffPrice(m_buff);
    // A pep talk without a row in the table has no price, so there is nothing to pay and the
    // window stays open.
    if (!chosen) return;
    Close();
    PayAlertFrame::Instance()->DoPay(PayCredits, chosen->price, PayCampBossInfo, {m_buff},
                                     CampBossFrame::Instance());
}

void CampPopFrame::updateSoldBuff() {
    // `FirstBuff` isn't replaced here as it is for buying, so the caller has to pass the spell
    // that the player holds.
    const CampBuff held = pepTalk(m_buff);
    setPicture("CanvasSoldBuff.ItemCanvas.Img", held.picture());
    setText("CanvasSoldBuff.ItemCanvas.Lv", held.level());
    setText("CanvasSoldBuff.ContentLabel", held.about());
}

void CampPopFrame::updateGetReward() {
    const MSG_RESP_CAMP_BOSS_SEASON_INFO& season = playerCamp->seasonInfo();
    setText("CanvasReward.TitleTip", formatText(GetTextInfo(TextYourPlace), season.tipNumber));
    showRewards(get<D_Canvas>("CanvasReward"), rewardsOf(Message::entries(season.gifts, season.giftCount)),
                this);
}
