#include "Classes/UI/Activity/HolidayGiftFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr const char* IconName = "HolidayGiftCanvas";  // in the town

Goods goodsOf(const HolidayReward& reward) { return {reward.kind, reward.id, reward.amount}; }

// The state of the icon in the town.
CityIcon iconState() {
    constexpr int units = 2;  // of the time: days and hours, for example
    const int64_t left = holidayGifts->secondsLeft();
    if (left < 1) return {};
    return {.shown = true,
            .picture = formatText("ui/res/HolidayGift/icon_%d.png", holidayGifts->current()->icon),
            .time = FormateTimeTrim(left, units)};
}

}  // namespace

void HolidayGiftFrame::Show() {
    if (holidayGifts->current()) FormBase::Show();
}

void HolidayGiftFrame::_initUI() {
    FormBase::_initUI();
    find(m_rewards, "ListBox");
    onClick("GoBtn", [this] {
        if (const auto* gift = holidayGifts->current())
            m_lock.ask([gift] { return RequestHolidayGiftGet(gift->gift); });
    });
}

void HolidayGiftFrame::_setText() {
    FormBase::_setText();
    setText("GoBtn.Label", Texts::Take);
    setText("TipLabel", Texts::ComesByMail);
}

void HolidayGiftFrame::_initData() {
    FormBase::_initData();
    m_flights.stop();
    // If the window was still shrinking into its icon, stops that, and restores its size.
    layout()->GetRoot()->stopActions();
    layout()->GetRoot()->setScale(1);
    Center();
    m_lock.release();
    enable("GoBtn", true);
    const auto* gift = holidayGifts->current();
    if (!gift) return;
    SetTitle(text(gift->title));
    setText("ContentLabel", text(gift->text));
    setPicture("ThemeImg", formatText("ui/res/HolidayGift/%d.png", gift->theme));
    const auto rewards = Message::entries(gift->rewards, gift->count);
    m_rewards->Build(int(rewards.size()));
    for (int i = 0; i < m_rewards->Count(); ++i)
        showReward(m_rewards->Data(i)->Find<D_Canvas>("ItemCanvas"), goodsOf(rewards[size_t(i)]), this);
    showTime();
}

void HolidayGiftFrame::showTime() {
    setText("TimeLabel",
            formatText(GetTextInfo(Texts::TimeLeft), activityTime(double(holidayGifts->secondsLeft()))));
}

void HolidayGiftFrame::Update(double seconds) {
    const bool hasNext = holidayGifts->update(seconds);
    if (!IsShow()) return;
    if (hasNext)
        _initData();
    else
        showTime();
}

void HolidayGiftFrame::Close(bool animated) {
    m_flights.stop();
    FormBase::Close(animated);
}

void HolidayGiftFrame::_closeClickEvt(D_Control*) {
    constexpr float seconds = 0.4f;
    m_flights.stop();
    D_Canvas* root = layout()->GetRoot();
    const D_Frame* town = GameFrame::Instance()->layout();
    const D_Control* icon = town ? town->GetControl(IconName) : nullptr;
    // When the window opens again, it shows the next gift.
    if (const auto* gift = holidayGifts->current()) holidayGifts->chooseAfter(gift->gift);
    if (!icon || !root->getParent()) return Close();
    constexpr bool animated = true;
    ShadeFrame::Instance()->Vanish(animated);
    const Size size = root->getContentSize();
    const Point to = positionAt(root, middleOf(icon));
    root->stopActions();
    root->run(Sequence::create(SineIn::create(Together::create(
                                   {MoveTo::create(seconds, {to.x - size.width / 2, to.y - size.height / 2}),
                                    ScaleTo::create(seconds, icon->getContentSize().height / size.height)})),
                               Call::create(bind(this, [this] { Close(); }))));
}

void HolidayGiftFrame::goOn() {
    if (!IsShow()) return;
    if (holidayGifts->current())
        _initData();
    else
        Close();
}

void HolidayGiftFrame::RespHolidayGiftGet(const MSG_RESP_HOLIDAYGIFT_GET& m) {
    using Reply = MSG_RESP_HOLIDAYGIFT_GET;
    m_lock.release();
    const bool wasFlying = m_flights.isFlying();
    m_flights.stop();
    if (m.result == Reply::MailFull) return Mail::openFullMail();
    if (m.result != Reply::Taken && m.result != Reply::Gone) return;
    const auto* current = holidayGifts->current();
    const bool isShown = IsShow() && current && current->gift == m.gift;
    std::vector<RewardFlights::Flight> flights;
    if (isShown && m.result == Reply::Taken)
        for (int i = 0; i < std::min<int>(m_rewards->Count(), current->count); ++i)
            flights.push_back({m_rewards->Data(i), goodsOf(current->rewards[i])});
    holidayGifts->remove(m.gift);
    holidayGifts->chooseAfter(m.gift);
    if (m.result == Reply::Gone) say(Texts::Over);
    if (!isShown) {
        // An answer that arrives twice has stopped the rewards' flight, after which the next gift is shown.
        // So shows that gift now.
        if (wasFlying) goOn();
        return;
    }
    enable("GoBtn", false);  // until the next gift is shown
    m_flights.start(this, flights, [this] { goOn(); });
}

void InstallHolidayGifts() {
    Screens::add("HolidayGiftFrame", [] { return HolidayGiftFrame::Instance(); });
    Messages::on<MSG_RESP_HOLIDAYGIFT_INFO>([](auto& m) { holidayGifts->add(m); });
    Messages::on(*HolidayGiftFrame::Instance(), &HolidayGiftFrame::RespHolidayGiftGet);
    Notices::on(Notices::HolidayGift,
                [] { return holidayGifts->takeNews() && Notices::open("HolidayGiftFrame"); });
    PlayerHub::onRefreshUI([](float seconds) { HolidayGiftFrame::Instance()->Update(seconds); });
    City::addIcon({.name = IconName,
                   .picture = "ui/res/main/parcel.png",
                   .open = [] { Screens::show("HolidayGiftFrame"); },
                   .state = iconState});
}
