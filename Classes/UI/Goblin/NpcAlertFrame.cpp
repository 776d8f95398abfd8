/*
 * Runs one window with two pages: the offers of goblins who are still free, and the reward of one
 * who has finished. Signals from the goblins' logic open it with a kind and a goblin, of whom only
 * the id is kept; filling the window then picks the page. On the offers page the id changes with
 * each selection, and the buttons act on whichever goblin it names at that moment. Each button
 * closes the window first, then looks the goblin up again and checks that the deed is still
 * possible.
 */
#include "Classes/UI/Goblin/NpcAlertFrame.h"

#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextChoosePedlar = 125000,
    TextPedlars = 125001,
    TextPedlarDone = 125003,
    TextPitchTent = 991513
};

// Shows a picture with an amount, and below it the bonus for the player's rank.
void fill(D_Canvas* canvas, const std::string& icon, int64_t amount, int64_t added) {
    // A bonus of zero or less gives an empty text, which also clears what an earlier goblin left
    // in this label.
    canvas->Find<D_Image>("ProduceImage")->SetImage(icon);
    canvas->SetText("NumLabel", amountText(amount));
    canvas->SetText("AddNumLabel", added > 0 ? "+" + amountText(added) : "");
}

// Shows a goblin and his reward: a resource, or up to two items. The controls for items are named `things`,
// with their number in place of "%d". A single item is placed in the middle, and two items at `aside` from there.
void fillReward(const T_GoblinEvent& event, D_Canvas* canvas, const char* things, float aside) {
    auto* resource = canvas->Find<D_Canvas>("ResCanvs");
    canvas->SetPicture("Pedlar", engine::formatText("ui/res/goblin/pedlar%d.png", event.Type));
    // The same event with the player's own yields, for a single reward. The bonus is the
    // difference: if the base is 100 and the player's yield 120, the controls show 100 and "+20".
    const T_GoblinEvent mine = Player_Npc::GetMyGoblinEventReceive(event, Player_Npc::Once);
    resource->setVisible(event.Type != CostItem);
    if (event.Type != CostItem)
        fill(resource, Player_Npc::GetGoblinRewardResIco(event.Type), event.BaseYield,
             mine.BaseYield - event.BaseYield);
    // Goes through both controls even if the reward is a resource or a single item, so that unused
    // ones get hidden. An item that the tables don't know is hidden too.
    for (size_t i = 0; i < 2; ++i) {
        auto* thing = canvas->Find<D_Canvas>(engine::formatText(things, int(i + 1)));
        const T_ItemInfo* item = event.Type == CostItem && i < event.Item.size()
                                     ? itemTables().GetItemDBInfo(event.Item[i].id)
                                     : nullptr;
        thing->setVisible(item);
        if (!item) continue;
        // The width that is left beside the item within the resource's canvas; half of it centres
        // the item. With widths of 200 and 80, x is 60. Two items at 52 to either side then get 8
        // and 112, if the interface isn't scaled.
        const float room = resource->getContentSize().width - thing->getContentSize().width;
        float x = room / 2;
        if (event.Item.size() > 1) x += i == 0 ? -uiScaled(aside) : uiScaled(aside);
        thing->setPosition(resource->getPosition() + engine::Point{x, 0});
        fill(thing, item->IconPath, event.Item[i].count, mine.Item[i].count - event.Item[i].count);
    }
}

}  // namespace

void NpcAlertFrame::Show(E_NpcAlertFrame kind, const Goblin* goblin) {
    if (kind == Receive && !goblin) return;
    // Both fields are set before the window opens, because filling it reads them to choose the
    // page.
    m_kind = kind;
    m_goblin = goblin ? goblin->GetID() : Player_Npc::NoGoblin;
    FormBase::Show();
}

void NpcAlertFrame::_initUI() {
    FormBase::_initUI();
    find(m_build, "CanvasBuild");
    find(m_receive, "CanvasReceive");
    for (size_t i = 0; i < m_offers.size(); ++i) {
        // The controls in the layout count from 1, the array from 0.
        find(m_offers[i], engine::formatText("CanvasBuild.ItemCanvs%d", int(i + 1)));
        onClick(m_offers[i], &NpcAlertFrame::select);
    }
    onClick(
        "CanvasFrame", [this] { Close(); }, Silent);
    onClick("CanvasBuild.CreateBuildBtn", &NpcAlertFrame::_createBuildClick);
    onClick("CanvasReceive.NormalBtn", &NpcAlertFrame::_normalClick);
    onClick("CanvasReceive.MulripleBtn", &NpcAlertFrame::_mulripleClick);
}

void NpcAlertFrame::_setText() {
    FormBase::_setText();
    const std::pair<const char*, uint32_t> texts[] = {{"CanvasBuild.ContentLabel", TextChoosePedlar},
                                                      {"CanvasBuild.CreateBuildBtn.Label", TextPitchTent},
                                                      {"CanvasReceive.ContentLabel", TextPedlarDone},
                                                      {"CanvasReceive.NormalBtn.Label", Texts::Collect},
                                                      {"CanvasReceive.MulripleBtn.Label", Texts::TakeDouble},
                                                      {"TipLabel", Texts::TapOutside}};
    for (auto [path, text] : texts) setText(path, text);
}

void NpcAlertFrame::_initData() {
    // The goblin may have gone since the window was asked for. Then even `Receive` falls back to
    // the page with the offers.
    const Goblin* goblin = Player_Npc::Instance()->GetGoblin(m_goblin);
    const bool receive = m_kind == Receive && goblin;
    SetTitle(GetTextInfo(TextPedlars));
    m_build->setVisible(!receive);
    m_receive->setVisible(receive);
    if (receive)
        showReward(*goblin);
    else
        showOffers();
}

void NpcAlertFrame::showOffers() {
    std::vector<const Goblin*> free;
    // A negative building marks a goblin who has no tent yet. The list stops at the number of
    // controls, so further goblins get no offer here.
    for (auto [id, goblin] : Player_Npc::Instance()->goblins())
        if (goblin->building < 0 && free.size() < m_offers.size()) free.push_back(goblin);
    // Three offers fit into the window; if there are more, all are drawn smaller.
    constexpr float gap = 12, fitting = 3;
    // Up to three offers keep their full size; four get 0.75 and five get 0.6. The lower bound of
    // 1 avoids a division by zero when nobody is free.
    const float scale = std::min(1.f, fitting / float(std::max<size_t>(free.size(), 1)));
    const float width = m_offers[0]->getContentSize().width, step = scale * (width + uiScaled(gap));
    // Centres the row: one full width, and a step for each further offer. With a page of 1000, a
    // width of 200 and an unscaled gap of 12, three offers have a step of 212 and begin at 188.
    // The count becomes a float before 1 is taken off, so an empty list can't wrap around.
    float x = (m_build->getContentSize().width - width - step * (float(free.size()) - 1)) / 2;
    for (size_t i = 0; i < m_offers.size(); ++i, x += step) {
        D_Canvas* offer = m_offers[i];
        offer->setVisible(i < free.size());
        if (i >= free.size()) continue;
        offer->setScale(scale);
        offer->setPosition(x, offer->getPositionY());
        // `select` reads the goblin's id back from this tag.
        offer->setTag(free[i]->GetID());
        const T_GoblinEvent& event = *free[i]->GetEventInfo();
        constexpr float itemsAside = 52;
        fillReward(event, offer, "RewardCanvs%d", itemsAside);
        offer->Find<D_Label>("TimeLabel")->SetText(FormateTime(event.ProductionTime, FormateMinutes));
    }
    // The first offer is chosen in advance, so the button works without a tap on an offer. This
    // replaces the id that `Show` has stored.
    m_goblin = free.empty() ? Player_Npc::NoGoblin : free.front()->GetID();
    for (size_t i = 0; i < m_offers.size(); ++i) m_offers[i]->Find("select")->setVisible(i == 0);
}

void NpcAlertFrame::select(D_Control* chosen) {
    m_goblin = chosen->getTag();
    // Compares the controls themselves, so exactly the tapped offer keeps its mark.
    for (D_Canvas* offer : m_offers) offer->Find("select")->setVisible(offer == chosen);
}

void NpcAlertFrame::showReward(const Goblin& goblin) {
    const T_GoblinEvent& event = *goblin.GetEventInfo();
    constexpr float itemsAside = 75;
    fillReward(event, m_receive, "ItemCanvs%d", itemsAside);
    // `_mulripleClick` charges the same `DoubleCash`, so the label and the payment agree.
    m_receive->Find<D_Label>("MulripleBtn.CostCanvas.NumLabel")->SetText(std::to_string(event.DoubleCash));
}

void NpcAlertFrame::_createBuildClick(D_Control*) {
    Close();
    Player_Npc* goblins = Player_Npc::Instance();
    const Goblin* goblin = goblins->GetGoblin(m_goblin);
    // The check for room comes first, and shows its message if there is none. The goblin must
    // still be without a building, since he may have settled after the offers were drawn.
    if (goblins->CheckCreateBuilding(true) == Player_Npc::RoomFree && goblin && goblin->building < 0)
        goblins->choose(*goblin);
}

void NpcAlertFrame::_normalClick(D_Control*) {
    Close();
    Player_Npc* goblins = Player_Npc::Instance();
    const Goblin* goblin = goblins->GetGoblin(m_goblin);
    // `Once` is passed to both the check and the collection; they have to agree on how much is
    // taken.
    if (!goblin || !goblins->CheckGainResValid(goblin->building, Player_Npc::Once)) return;
    goblins->GainResBuilding(goblin->building, Player_Npc::Once);
}

void NpcAlertFrame::_mulripleClick(D_Control*) {
    Close();
    Player_Npc* goblins = Player_Npc::Instance();
    const Goblin* goblin = goblins->GetGoblin(m_goblin);
    if (!goblin || !goblins->CheckGainResValid(goblin->building, Player_Npc::Twice)) return;
    // Nothing is collected here. The payment gets the building and `Twice` as the arguments of its
    // action.
    PayAlertFrame::Instance()->DoPay(PayCredits, goblin->GetEventInfo()->DoubleCash, PayGoblinTwice,
                                     {goblin->building, Player_Npc::Twice});
}

void InstallGoblinScreen() {
    NpcAlertFrame* screen = NpcAlertFrame::Instance();
    Screens::add("NpcAlertFrame", [=] { return screen; });
    Player_Npc::offers.listen([=] { screen->Show(NpcAlertFrame::Choose); });
    Player_Npc::goblinDone.listen(
        [=](const Goblin* goblin) { screen->Show(NpcAlertFrame::Receive, goblin); });
    // The ids on the page would name goblins who are no longer there, so an open window closes.
    Player_Npc::goblinsLeave.listen([=] {
        if (screen->IsShow()) screen->Close();
    });
}
