// Announcements of the maker's event service: a list of current events, and the chosen one, which can have
// a button for its page or the shop.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_ListBox;
struct T_ActivityButton;
struct T_ActivityContent;
struct T_ActivityInfoEx;

class NewActivityFrame : public FormBase {
public:
    NewActivityFrame() : FormBase("NewActivity.xml") {}
    static NewActivityFrame* Instance() { return single<NewActivityFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _selItem(int32_t activity);
    void _onClick();

    D_ListBox* m_list = nullptr;
    int32_t m_activity = -1;
};

// Longer announcements, with paragraphs, pictures and several buttons.
class NewActivityExFrame : public FormBase {
public:
    NewActivityExFrame() : FormBase("NewActivityEx.xml") {}
    static NewActivityExFrame* Instance() { return single<NewActivityExFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _selItem(int32_t activity);
    void addBlock(const T_ActivityContent& block);
    void showButtons(const T_ActivityInfoEx& info);
    void _onClick(const T_ActivityButton& button);

    D_ListBox *m_list = nullptr, *m_blocks = nullptr;
    std::vector<D_Control*> m_buttons;  // reused for every announcement
    int32_t m_activity = -1;
};
