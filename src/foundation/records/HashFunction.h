#pragma once
#include <cstdint>
#include <span>
#include <vector>

// Makes random values that are the same on every device and in every run, such as the mesh of a tree or the
// tilt of a card. A value is the hash of a few whole numbers that identify the thing.
class HashFunction {
  public:
    virtual ~HashFunction() = default;
    virtual uint32_t GetHash(std::span<const int32_t> data) const = 0;
    virtual uint32_t GetHash(int32_t data) const { return GetHash(std::span(&data, 1)); }
    virtual uint32_t GetHash(int32_t x, int32_t y) const;
    virtual uint32_t GetHash(int32_t x, int32_t y, int32_t z) const;

    // A number from 0 to 1, both included.
    template <class... Data>
    float Value(const Data&... data) const {
        return ToValue(GetHash(data...));
    }
    // A whole number from min to max - 1; min if both are equal.
    template <class... Data>
    int32_t RangeInt(int32_t min, int32_t max, const Data&... data) const {
        return ToRange(min, max, GetHash(data...));
    }
    // A number between min and max.
    template <class... Data>
    float Range(float min, float max, const Data&... data) const {
        return ToRange(min, max, GetHash(data...));
    }

  private:
    static float ToValue(uint32_t hash);
    static int32_t ToRange(int32_t min, int32_t max, uint32_t hash);
    static float ToRange(float min, float max, uint32_t hash);
};

// xxHash32 with a seed. Whole numbers count as four bytes, the lowest first.
class XXHash : public HashFunction {
  public:
    explicit XXHash(int32_t seed) : _seed(static_cast<uint32_t>(seed)) {}

    using HashFunction::GetHash;
    uint32_t GetHash(std::span<const int32_t> data) const override;
    uint32_t GetHash(std::span<const uint8_t> bytes) const;

  private:
    uint32_t _seed;
};
