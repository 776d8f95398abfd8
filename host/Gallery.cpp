#include "host/Gallery.h"

#include "engine/actions/Actions.h"
#include "engine/files/Files.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/ClippingNode.h"
#include "engine/render/NineSlice.h"
#include "engine/render/ProgressTimer.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/SheetCache.h"
#include "engine/render/SpriteBatch.h"
#include "engine/render/TileFade.h"
#include "engine/scene/Director.h"
#include "engine/text/Alignment.h"
#include "engine/text/BitmapLabel.h"
#include "engine/text/TextField.h"
#include "engine/views/Button.h"
#include "engine/views/ScrollView.h"
#include "host/GalleryPictures.h"

using namespace engine;

namespace {

constexpr int columns = 10, rows = 7;
constexpr Size page{1024, 768}, cellSize{page.width / columns, page.height / rows};
constexpr Point raised{0, 8};  // how far the content of a cell is moved up, since the caption is below it

// Arranges the cells in reading order; a wide one takes several columns.
class Gallery : public Node {
public:
    Gallery() {
        Size window = Director::winSize();
        setScale(std::min(window.width / page.width, window.height / page.height));
        setPosition((window.width - page.width * getScale()) / 2,
                    (window.height - page.height * getScale()) / 2);
        drawGalleryPictures(writablePath() + "gallery/");
        addSearchPath(writablePath() + "gallery", false);
        SheetCache::add("sheet.plist");
        const uint8_t night[] = {26, 29, 46};
        Sprite* ground = Sprite::create(Texture::create(*Image::create(1, 1, 3, night)));
        ground->setAnchor({0, 0});
        ground->setScale(page.width, page.height);
        addChild(ground);
        pictures();
        composites();
        texts();
        views();
        actions();
    }

private:
    // Adds a cell with a caption.
    Node* cell(const std::string& name, Node* content, int width = 1) {
        if (m_next % columns + width > columns) m_next += columns - m_next % columns;
        Node* place = Node::create();
        place->setPosition((float(m_next % columns) + float(width) / 2) * cellSize.width,
                           page.height - (float(m_next / columns) + 0.5f) * cellSize.height);
        m_next += width;
        addChild(place);
        Label* caption = Label::create(name, "Arial", 11);
        caption->setColor({160, 168, 200});
        caption->setPosition(0, 9 - cellSize.height / 2);
        place->addChild(caption);
        if (content) {
            content->setPosition(content->getPosition() + raised);
            place->addChild(content);
        }
        return content;
    }

    template <class Change>
    void sprite(const std::string& name, const std::string& file, Change&& change) {
        Sprite* picture = Sprite::create(file);
        change(*picture);
        cell(name, picture);
    }

    void pictures();
    void composites();
    void texts();
    void views();
    void actions();

    int m_next = 0;
};

void Gallery::pictures() {
    sprite("sprite", "flag.png", [](Sprite&) {});
    sprite("colour", "flag.png", [](Sprite& s) { s.setColor({255, 200, 120}); });
    sprite("opacity", "flag.png", [](Sprite& s) { s.setOpacity(110); });
    sprite("grey", "flag.png", [](Sprite& s) { s.setShader("ShaderPositionTextureGray"); });
    sprite("y turned 180", "flag.png", [](Sprite& s) { s.setRotationY(180); });
    sprite("x turned 180", "flag.png", [](Sprite& s) { s.setRotationX(180); });
    sprite("turned 30", "flag.png", [](Sprite& s) { s.setRotation(30); });
    sprite("part", "flag.png", [](Sprite& s) { s.setTextureRect(0, 0, 24, 48); });
    cell("sheet, turned", Sprite::createWithFrame("turned.png"));
    sprite("behind, before", "flag.png", [](Sprite& s) {
        for (int z : {-1, 1}) {
            Sprite* star = Sprite::create("star.png");
            star->setPosition(z < 0 ? 4 : 44, z < 0 ? 40 : 6);
            star->setScale(0.6f);
            s.addChild(star, z);
        }
    });
}

void Gallery::composites() {
    Node* glow = Node::create();
    for (int i = 0; i < 3; ++i) {
        Sprite* ball = Sprite::create("ball.png");
        ball->setPosition(float(i) * 20 - 20, 0);
        ball->setBlend(Blend::One, Blend::One);
        glow->addChild(ball);
    }
    cell("added light", glow);

    NineSlice* panel = NineSlice::create("panel.png");
    panel->setContentSize({150, 60});
    cell("nine-slice", panel, 2);

    for (bool reverse : {false, true}) {
        ProgressTimer* timer = ProgressTimer::create(Sprite::create("ball.png"));
        timer->setPercentage(70);
        timer->setReverse(reverse);
        cell(reverse ? "timer, reverse" : "timer 70 %", timer);
    }

    SpriteBatch* batch = SpriteBatch::create("star.png", 40);
    for (int i = 0; i < 40; ++i) {
        Sprite* star = Sprite::create("star.png");
        star->setScale(0.2f);
        star->setPosition(float(i % 8) * 10 - 35, float(i / 8) * 10 - 20);
        batch->addChild(star);
    }
    cell("batch", batch);

    for (bool inverted : {false, true}) {
        Sprite* stencil = Sprite::create("star.png");
        stencil->run(RepeatForever::create(RotateBy::create(4, 360)));
        ClippingNode* clip = ClippingNode::create(stencil);
        clip->setInverted(inverted);
        clip->addChild(Sprite::create("flag.png"));
        cell(inverted ? "clip, inverted" : "clip", clip);
    }

    RenderTexture* canvas = RenderTexture::create(70, 56);
    canvas->clear(0.2f, 0.3f, 0.5f, 1);
    Sprite* flag = Sprite::create("flag.png");
    flag->setPosition(24, 28);
    canvas->draw(flag);
    Sprite* hole = Sprite::create("star.png");
    hole->setPosition(50, 20);
    hole->setScale(0.7f);
    hole->setBlend(Blend::Zero, Blend::OneMinusSourceAlpha);
    canvas->draw(hole);
    cell("drawn, erased", canvas);

    cell("particles", ParticleSystem::create("sparks.plist"));
}

void Gallery::texts() {
    Label* scripts =
        Label::create("English, Ελληνικά, Русский\n中文 日本語 한국어 العربية (12)", "Arial", 17);
    scripts->setAlignment(TextAlignment::Centre);
    cell("label", scripts, 3);

    Label* wrapped =
        Label::create("Wrapped at 150, aligned to the right; longwordsbreakanywhere", "Arial", 13);
    wrapped->setDimensions({150, 0});
    wrapped->setAlignment(TextAlignment::Right);
    cell("label, wrapped", wrapped, 2);

    BitmapLabel* bold = BitmapLabel::create("Level 25  Ёлка!", "font/font_1.fnt", 0, TextAlignment::Left);
    bold->setScale(0.7f);
    cell("bitmap label 1", bold, 2);
    BitmapLabel* plain = BitmapLabel::create("Plain text that wraps in the middle", "font/font_2.fnt", 240,
                                             TextAlignment::Centre);
    plain->setScale(0.6f);
    plain->setColor({255, 216, 115});
    cell("bitmap label 2", plain, 2);

    TextField* secret = TextField::create("Arial", 18);
    secret->setText("secret");
    secret->setSecureTextEntry(true);
    cell("text field", secret);
}

void Gallery::views() {
    ScrollView* list = ScrollView::create({180, 60});
    list->setDirection(ScrollView::Down);
    list->setContentSize({180, 240});
    for (int i = 0; i < 10; ++i) {
        Label* row = Label::create("Row " + std::to_string(i + 1) + " of a list", "Arial", 16);
        row->setPosition(90, 228 - float(i) * 24);
        list->getContainer()->addChild(row);
    }
    list->setContentOffset({0, -168});
    list->setPosition(-90, -30);
    cell("scroll view", list, 2);

    const std::pair<Button::State, const char*> states[] = {
        {Button::Normal, "Button"}, {Button::Selected, "Selected"}, {Button::Disabled, "Off"}};
    for (auto [state, title] : states) {
        Button* button = Button::create(title, "Arial", 18);
        button->setPicture(NineSlice::create("panel.png"), Button::Normal);
        button->setTitleColor({255, 216, 115}, Button::Selected);
        button->setTitleColor({120, 126, 150}, Button::Disabled);
        button->setPreferredSize({96, 48});
        button->setSelected(state == Button::Selected);
        button->setEnabled(state != Button::Disabled);
        cell("button", button);
    }
}

void Gallery::actions() {
    // Shows an action on a picture of its own, again and again.
    auto show = [this](const std::string& name, const char* file, Point start,
                       std::vector<FiniteAction*> steps) {
        Sprite* picture = Sprite::create(file);
        picture->setPosition(start);
        picture->setScale(0.6f);
        cell(name, picture);
        steps.push_back(Delay::create(0.4f));
        picture->run(RepeatForever::create(Sequence::create(steps)));
    };
    Point left{-22, 0}, right{22, 0};
    auto there = [&] { return MoveTo::create(1, right + raised); };
    auto back = [&] { return MoveTo::create(0.2f, left + raised); };
    show("move", "ball.png", left, {there(), back()});
    show("move by", "ball.png", left, {MoveBy::create(1, {44, 0}), MoveBy::create(1, {-44, 0})});
    show("jump", "ball.png", left, {JumpTo::create(1, right + raised, 24, 2), back()});
    show("bezier", "ball.png", left, {BezierTo::create(1, {-22, 48}, {22, 48}, right + raised), back()});
    show("scale", "ball.png", {}, {ScaleTo::create(0.7f, 1), ScaleBy::create(0.7f, 0.6f)});
    show("rotate", "flag.png", {}, {RotateTo::create(1, 180), RotateBy::create(1, -180)});
    show("turn over", "flag.png", {}, {TurnFlip::create(0.6f, 0, 90), TurnFlip::create(0.6f, 270, 360)});
    show("fade", "flag.png", {},
         {FadeOut::create(1.2f), FadeIn::create(0.8f), FadeTo::create(0.5f, 90), FadeTo::create(0.5f, 255)});
    show("tint", "flag.png", {}, {TintTo::create(0.8f, {255, 160, 60}), TintBy::create(0.8f, 0, 95, 195)});
    show("pictures", "face_0.png", {},
         {Frames::create({"face_0.png", "face_1.png", "face_2.png", "face_3.png"}, 0.25f)});
    show("sine in", "ball.png", left, {SineIn::create(there()), back()});
    show("sine out", "ball.png", left, {SineOut::create(there()), back()});
    show("sine in, out", "ball.png", left, {SineInOut::create(there()), back()});
    show("together", "flag.png", left, {Together::create({there(), RotateBy::create(1, 360)}), back()});
    show("repeat", "ball.png", {},
         {Repeat::create(Sequence::create(ScaleTo::create(0.2f, 0.8f), ScaleTo::create(0.2f, 0.6f)), 3)});

    ProgressTimer* timer = ProgressTimer::create(Sprite::create("star.png"));
    timer->run(RepeatForever::create(
        Sequence::create(PercentFromTo::create(1.5f, 0, 100), PercentTo::create(0.5f, 0))));
    cell("percent", timer);

    Label* calls = Label::create("0", "Arial", 26);
    calls->run(RepeatForever::create(Sequence::create(Delay::create(0.5f), Call::create(bind(calls, [calls] {
                                                          calls->setText(std::to_string(
                                                              std::stoi(calls->getText()) + 1));
                                                      })))));
    cell("call", calls);

    // This action covers the whole window.
    NineSlice* map = NineSlice::create("panel.png");
    map->setContentSize({page.width - 40, 70});
    map->run(RepeatForever::create(Sequence::create(
        {TileFade::create(3, 64, 48), Delay::create(0.4f), TilesOff::create(), Delay::create(1)})));
    cell("tile fade", map, columns);
}

class GalleryApplication : public Application {
    void launched() override { Director::runScene(autoreleased(new Gallery)); }
    void background() override {}
    void foreground() override {}
};

}  // namespace

std::unique_ptr<Application> makeGallery() { return std::make_unique<GalleryApplication>(); }
