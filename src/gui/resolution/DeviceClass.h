#pragma once
#include <optional>

// How large the device's screen is in the hand: phones are small, tablets are big.
struct DeviceClass {
    enum class ScreenSize { Normal, Small, Big };
    ScreenSize Size = ScreenSize::Normal;
    float Ratio = 1;  // of the interface

    static std::optional<DeviceClass> Current();  // none before the configuration knows it
    static void Use(std::optional<DeviceClass> device);

    template <class T>
    const T& Choose(const T& small, const T& normal, const T& big) const {
        return Size == ScreenSize::Small ? small : Size == ScreenSize::Big ? big : normal;
    }
};
