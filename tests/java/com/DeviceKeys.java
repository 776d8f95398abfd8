package com;

import android.security.keystore.KeyGenParameterSpec;
import java.io.InputStream;
import java.io.OutputStream;
import java.security.Key;
import java.security.KeyStoreSpi;
import java.security.Provider;
import java.security.SecureRandom;
import java.security.Security;
import java.security.cert.Certificate;
import java.security.spec.AlgorithmParameterSpec;
import java.util.Collections;
import java.util.Date;
import java.util.Enumeration;
import java.util.HashMap;
import java.util.Map;
import javax.crypto.KeyGeneratorSpi;
import javax.crypto.SecretKey;
import javax.crypto.spec.SecretKeySpec;

/** Replaces the key store of an Android device. */
public class DeviceKeys extends Provider {
    static final Map<String, SecretKey> keys = new HashMap<>();

    public DeviceKeys() {
        super("AndroidKeyStore", "1", "");
        put("KeyStore.AndroidKeyStore", Store.class.getName());
        put("KeyGenerator.AES", Generator.class.getName());
    }

    static void install() {
        Security.addProvider(new DeviceKeys());
    }

    static int count() {
        return keys.size();
    }

    public static class Generator extends KeyGeneratorSpi {
        private String name;

        protected void engineInit(SecureRandom random) {}

        protected void engineInit(int size, SecureRandom random) {}

        protected void engineInit(AlgorithmParameterSpec spec, SecureRandom random) {
            name = ((KeyGenParameterSpec) spec).name;
        }

        protected SecretKey engineGenerateKey() {
            byte[] bytes = new byte[32];
            new SecureRandom().nextBytes(bytes);
            keys.put(name, new SecretKeySpec(bytes, "AES"));
            return keys.get(name);
        }
    }

    public static class Store extends KeyStoreSpi {
        public Key engineGetKey(String name, char[] password) {
            return keys.get(name);
        }

        public void engineLoad(InputStream stream, char[] password) {}

        public Certificate[] engineGetCertificateChain(String name) {
            return null;
        }

        public Certificate engineGetCertificate(String name) {
            return null;
        }

        public Date engineGetCreationDate(String name) {
            return null;
        }

        public void engineSetKeyEntry(String name, Key key, char[] password, Certificate[] chain) {}

        public void engineSetKeyEntry(String name, byte[] key, Certificate[] chain) {}

        public void engineSetCertificateEntry(String name, Certificate certificate) {}

        public void engineDeleteEntry(String name) {}

        public Enumeration<String> engineAliases() {
            return Collections.enumeration(keys.keySet());
        }

        public boolean engineContainsAlias(String name) {
            return keys.containsKey(name);
        }

        public int engineSize() {
            return keys.size();
        }

        public boolean engineIsKeyEntry(String name) {
            return true;
        }

        public boolean engineIsCertificateEntry(String name) {
            return false;
        }

        public String engineGetCertificateAlias(Certificate certificate) {
            return null;
        }

        public void engineStore(OutputStream stream, char[] password) {}
    }
}
