package android.security.keystore;

import java.security.spec.AlgorithmParameterSpec;

/** The part of Android's class that is needed to create a key. */
public class KeyGenParameterSpec implements AlgorithmParameterSpec {
    public String name;

    public static class Builder {
        private final KeyGenParameterSpec spec = new KeyGenParameterSpec();
        private int settings = 0;

        public Builder(String name, int purposes) {
            if (purposes != 3) throw new IllegalArgumentException("encrypt and decrypt");
            spec.name = name;
        }

        public Builder setBlockModes(String... modes) {
            if (modes[0].equals("GCM")) ++settings;
            return this;
        }

        public Builder setEncryptionPaddings(String... paddings) {
            if (paddings[0].equals("NoPadding")) ++settings;
            return this;
        }

        public KeyGenParameterSpec build() {
            if (settings != 2) throw new IllegalStateException("not what the cipher uses");
            return spec;
        }
    }
}
